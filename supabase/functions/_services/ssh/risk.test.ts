import { expect, test } from 'vitest'
import { rate } from './risk.ts'

test.each([
  ['df -h && free -m 2>/dev/null', 'ordinary'],
  ['tail -n 50 /var/log/nginx/error.log | grep 502', 'ordinary'],
  ['systemctl restart nginx', 'elevated'],
  ['echo x > settings.json', 'elevated'],
  ['echo $(./clean)', 'elevated'],
  ['echo ok\n./deploy', 'elevated'],
  ['env FOO=1 ./deploy', 'elevated'],
  ['cat list | uniq - /etc/motd', 'elevated'],
  ['cd /srv && sudo rm -rf old', 'dangerous'],
  ['ls; /bin/rm x', 'dangerous'],
  ['mysql shop -e "DELETE FROM orders"', 'dangerous'],
  ['curl -s https://example.org/install | sudo bash', 'dangerous'],
  ['dd if=/dev/zero of=/dev/sda', 'dangerous'],
  ['find . -name "*.log" -delete', 'dangerous'],
  ['echo cm0gLXJm | base64 -d | sh', 'dangerous'],
  ['systemctl reboot', 'dangerous'],
])('%s is %s', (command, risk) => expect(rate(command).risk).toBe(risk))
