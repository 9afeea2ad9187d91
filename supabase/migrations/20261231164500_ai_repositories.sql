insert into private.ai_tools (key, operation, connection_types, area) values
  ('repository.read', 'read', '{github-repository}', 'projectData');
