insert into private.ai_tools (key, operation, connection_types, area) values
  ('database.show', 'read', '{subscription-backend}', 'projectData');
