-- Letting a further computer in: waiting → claimed → approved → consumed, or cancelled.

-- Refused calls leave no row behind, but a sequence keeps counting: minute × 1000 + wrong codes in that minute.
create sequence private.wrong_link_codes;

/* A request that ran out reads as cancelled: the owner's screen has no clock. */
create function private.link_state(link private.device_links) returns text
language sql stable set search_path = '' as $$
  select case when link.state <> 'consumed' and link.expires_at <= now() then 'cancelled' else link.state end
$$;

create function private.link_offer(link private.device_links) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'requestId', link.id, 'code', link.code, 'state', private.link_state(link), 'expiresAt', link.expires_at,
    'deviceId', link.device_id, 'deviceName', link.device_name, 'devicePublicKey', link.device_public_key,
    'payloadEphemeralPublicKey', link.payload -> 'ephemeralPublicKey', 'payloadCiphertext', link.payload -> 'ciphertext',
    'payloadNonce', link.payload -> 'nonce', 'payloadAad', link.payload -> 'aad',
    'payloadVersion', link.payload -> 'version',
    'transferredKeyCount', link.transferred, 'totalKeyCount', link.total)
$$;

/* The owner may have written the new computer's row already; without a sign of life it would get every later key. */
create function private.close_link(link uuid) returns void
language plpgsql set search_path = '' as $$
declare
  closed private.device_links;
begin
  update private.device_links set state = 'cancelled'
    where id = link and state in ('waiting', 'claimed', 'approved') returning * into closed;
  perform private.sign_out_device(d.id) from public.devices d
    where d.id = closed.device_id and d.user_id = closed.owner_id and d.session_id is null;
end $$;

create function private.own_link(request uuid) returns private.device_links
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  link private.device_links;
begin
  select * into link from private.device_links where id = request and owner_id = me for update;
  if link.id is null then
    perform private.refuse('Запрос на подключение не найден');
  end if;
  return link;
end $$;

create function private.claimed_link(request uuid, secret text) returns private.device_links
language plpgsql security definer set search_path = '' as $$
declare
  link private.device_links;
begin
  select * into link from private.device_links
    where id = request and claim_secret_hash = sha256(convert_to(secret, 'UTF8')) for update;
  if link.id is null then
    perform private.refuse('Запрос на подключение не найден');
  end if;
  return link;
end $$;

create function public.create_device_link() returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
  link private.device_links;
begin
  perform private.close_link(id) from private.device_links
    where owner_id = me and purpose = 'link' and state in ('waiting', 'claimed', 'approved');
  -- the last twelve digits of a random UUID are random all through
  insert into private.device_links (owner_id, code) values (me, upper(right(gen_random_uuid()::text, 12)))
    returning * into link;
  return private.link_offer(link);
end $$;

create function public.get_owned_device_link(target_request_id uuid) returns jsonb
language sql security definer set search_path = '' as $$
  select private.link_offer(private.own_link(target_request_id))
$$;

create function public.cancel_device_link(target_request_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  link private.device_links := private.own_link(target_request_id);
begin
  perform private.close_link(link.id);
  select * into link from private.device_links where id = link.id;
  return jsonb_build_object('requestId', link.id, 'state', private.link_state(link));
end $$;

create function public.claim_device_link(
  link_code text, target_device_id uuid, target_public_key text, target_device_name text, claim_secret text)
returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  minute bigint := floor(extract(epoch from clock_timestamp()) / 60) * 1000;
  wrong bigint := (select case when last_value between minute and minute + 999 then last_value else minute end
    from private.wrong_link_codes);
  link private.device_links;
begin
  if wrong >= minute + 60 then
    raise exception 'Слишком много попыток. Подождите минуту и повторите.';
  end if;
  if target_device_id is null or coalesce(target_public_key, '') !~ '^[A-Za-z0-9+/]{43}=$'
    or char_length(coalesce(claim_secret, '')) not between 16 and 200
    or char_length(coalesce(target_device_name, '')) not between 1 and 200
    or exists (select from public.devices where id = target_device_id) then
    raise exception 'Этот компьютер не удалось подключить. Начните заново.';
  end if;
  select * into link from private.device_links
    where code = link_code and state = 'waiting' and expires_at > now() for update;
  if link.id is null then
    perform setval('private.wrong_link_codes', wrong + 1);
    raise exception 'Код не подошёл: он введён с ошибкой, устарел или уже использован.';
  end if;
  update private.device_links set state = 'claimed', device_id = target_device_id, device_name = target_device_name,
      device_public_key = target_public_key, claim_secret_hash = sha256(convert_to(claim_secret, 'UTF8'))
    where id = link.id;
  return jsonb_build_object('requestId', link.id, 'expiresAt', link.expires_at,
    'ownerHandle', (select handle from public.profiles where id = link.owner_id));
end $$;

create function public.get_claimed_device_link(target_request_id uuid, claim_secret text) returns jsonb
language sql security definer set search_path = '' as $$
  select private.link_offer(private.claimed_link(target_request_id, claim_secret)) - 'code'
$$;

create function public.approve_device_link(
  target_request_id uuid, encrypted_ephemeral_public_key text, encrypted_payload text, encrypted_nonce text,
  encrypted_aad text, encrypted_version integer, copied_key_count integer, available_key_count integer) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  link private.device_links := private.own_link(target_request_id);
begin
  if private.link_state(link) <> 'claimed' then
    raise exception 'Запрос на подключение уже завершён. Начните заново.';
  end if;
  update private.device_links set state = 'approved', transferred = coalesce(copied_key_count, 0),
      total = coalesce(available_key_count, 0),
      payload = jsonb_build_object('ephemeralPublicKey', encrypted_ephemeral_public_key, 'ciphertext', encrypted_payload,
        'nonce', encrypted_nonce, 'aad', encrypted_aad, 'version', encrypted_version)
    where id = link.id;
  return jsonb_build_object('requestId', link.id, 'state', 'approved');
end $$;

create function public.consume_device_link(target_request_id uuid, claim_secret text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  link private.device_links := private.claimed_link((private.own_link(target_request_id)).id, claim_secret);
begin
  if private.link_state(link) <> 'approved' then
    raise exception 'Запрос на подключение уже завершён. Начните заново.';
  end if;
  update private.device_links set state = 'consumed', payload = null where id = link.id;
  return jsonb_build_object('requestId', link.id, 'state', 'consumed');
end $$;

create function public.pending_phone_device_logins() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  me uuid := private.require_user();
begin
  return (select coalesce(jsonb_agg(jsonb_build_object('requestId', id, 'deviceName', device_name)), '[]')
    from private.device_links
    where owner_id = me and purpose = 'phone' and state = 'claimed' and expires_at > now());
end $$;

grant execute on function
  public.claim_device_link(text, uuid, text, text, text),
  public.get_claimed_device_link(uuid, text)
to anon, authenticated;
grant execute on function
  public.create_device_link(),
  public.get_owned_device_link(uuid),
  public.cancel_device_link(uuid),
  public.approve_device_link(uuid, text, text, text, text, integer, integer, integer),
  public.consume_device_link(uuid, text),
  public.pending_phone_device_logins()
to authenticated;
