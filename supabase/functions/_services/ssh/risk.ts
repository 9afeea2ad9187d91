export type Risk = 'dangerous' | 'elevated' | 'ordinary'

const start = String.raw`(?:^|[\s;&|(\x60'"/])`
const word = (names: string) => new RegExp(`${start}(?:${names})(?=$|[\\s;&|)'"])`, 'i')

/** The first that fits is told to whoever has to agree. */
const dangers: [RegExp, string][] = [
  [word('rm|unlink|shred|srm|rmdir'), 'Команда удаляет файлы, и вернуть их будет нельзя.'],
  [/\bfind\b.*\s-(delete|exec)/is, 'Команда может удалить или изменить сразу много файлов.'],
  [
    word(String.raw`mkfs(?:\.\w+)?|fdisk|parted|wipefs|dd|lvremove|zpool`),
    'Команда работает с диском напрямую и может стереть его.',
  ],
  [/--(vacuum|rotate)/, 'Команда удаляет журналы сервера.'],
  [/>\s*\/dev\/(?!null|stdout|stderr|tty)/i, 'Команда пишет прямо в устройство.'],
  [/\b(drop|truncate|delete\s+from|alter)\b/i, 'Команда удаляет или меняет данные в базе.'],
  [word('shutdown|reboot|halt|poweroff|init'), 'Команда выключит или перезапустит сервер.'],
  [
    word('useradd|userdel|usermod|passwd|chpasswd|visudo|adduser|deluser|ssh-copy-id'),
    'Команда меняет, кто может войти на сервер.',
  ],
  [/authorized_keys|\/etc\/(sudoers|shadow|passwd|ssh)/i, 'Команда касается доступа к серверу.'],
  [
    word('iptables|ip6tables|nft|ufw|firewall-cmd'),
    'Команда меняет защиту сети: сервер может стать недоступен.',
  ],
  [
    /\b(curl|wget)\b[^|;&]*\|\s*(sudo\s+)?\w*sh\b/i,
    'Команда скачивает программу из сети и сразу её запускает.',
  ],
  [
    /\b(chmod|chown)\b.*\s(-\w*R\w*|--recursive|777)/,
    'Команда меняет права сразу у многих файлов или открывает их всем.',
  ],
  [
    /\bgit\b.*(push\b.*(--force|\s-f\b)|reset\s+--hard|clean\s)/is,
    'Команда может безвозвратно удалить изменения в репозитории.',
  ],
  [/\b(prune|down\s+-v|volume\s+rm|system\s+reset)\b/i, 'Команда удаляет данные контейнеров.'],
  [word('eval|base64|xxd'), 'Команда запускает скрытый текст: по ней не видно, что она сделает.'],
]

const readers = new Set(
  'arch cat cd cut df dig du echo free grep egrep fgrep groups head host id journalctl last ls lsblk lscpu lsof nproc nslookup pgrep ping printf ps pwd readlink realpath stat tail tr uname uptime vmstat w wc which who whoami'.split(
    ' ',
  ),
)

/** Says how much care a command needs. Only what is known to read alone counts as ordinary. */
export function rate(command: string): { risk: Risk; reason: string } {
  const danger = dangers.find(([sign]) => sign.test(command))
  if (danger) return { risk: 'dangerous', reason: danger[1] }
  const parts = command.split(/[;&|\n]+/).map((part) => part.trim())
  // another command inside, or a file to write to
  const hides = /[`<>]|\$\(/.test(command.replaceAll(/\d?>\s*(\/dev\/null|&\d)/g, ''))
  if (!hides && parts.every((part) => !part || readers.has(part.split(/\s/, 1)[0]))) {
    return { risk: 'ordinary', reason: 'Команда только читает и ничего не меняет.' }
  }
  return { risk: 'elevated', reason: 'Команда может что-то изменить на сервере.' }
}
