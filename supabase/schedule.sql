-- For a hosted project, once, after the migrations. The local service keeps a timer of its own instead.
create extension if not exists pg_cron;
select cron.schedule('housekeeping', '15 seconds', 'select private.housekeeping()');
