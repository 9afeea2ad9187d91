// `npm run package`: installers for the system it runs on, macOS or Windows.
// Settings: VITE_TALVEK_BACKEND_URL and VITE_TALVEK_BACKEND_KEY name the service that the packaged
// application talks to, VITE_TALVEK_WEB_DOMAIN the host whose links it opens, TALVEK_UPDATE_URL the folder
// that it looks for updates in, VITE_TALVEK_STUN_URLS (separated by commas) the servers that help calls where the
// service lends no relay. VITE_TALVEK_AI_PLATFORM_ENABLED=1 and VITE_TALVEK_PHONE_AUTH_ENABLED=1 turn on what is
// left out otherwise.
// Signing follows electron-builder's own settings (CSC_LINK, CSC_KEY_PASSWORD, APPLE_ID …).
import { existsSync } from 'node:fs'

import { build, type Configuration } from 'electron-builder'

import { buildTalvek, configuredBackend } from '../build.ts'

const backend = configuredBackend()
const updates = process.env.TALVEK_UPDATE_URL
if (!backend || !updates) {
  console.error('Set VITE_TALVEK_BACKEND_URL, VITE_TALVEK_BACKEND_KEY and TALVEK_UPDATE_URL first.')
  process.exit(1)
}

const notificationAddOn = 'app/native/build/Release/notification-permissions.node'
if (process.platform === 'darwin') await import('../../app/native/build.ts')

const config: Configuration = {
  appId: 'org.talvek.messenger',
  productName: 'Talvek',
  directories: { output: 'build/packages' },
  // The shell finds the page beside its own modules. Of the packages only `dependencies` come along, as they are.
  files: ['build/app/**', { from: 'build/desktop-dist', to: 'build/app/desktop-dist' }],
  extraResources: [
    { from: 'assets/icons', to: '.' },
    ...(existsSync(notificationAddOn)
      ? [{ from: notificationAddOn, to: 'notification-permissions.node' }]
      : []),
  ],
  protocols: [{ name: 'Talvek', schemes: ['talvek'] }],
  publish: [{ provider: 'generic', url: updates }],
  mac: {
    icon: 'assets/icons/icon-macos.png',
    category: 'public.app-category.social-networking',
    target: ['dmg', 'zip'], // updates are taken from the zip
    entitlements: 'app/native/entitlements.plist',
    entitlementsInherit: 'app/native/entitlements.plist', // devices are opened by helper processes
    extendInfo: {
      NSCameraUsageDescription: 'Камера нужна для видеозвонков и видеосообщений.',
      NSMicrophoneUsageDescription: 'Микрофон нужен для звонков и голосовых сообщений.',
    },
  },
  win: { icon: 'assets/icons/icon.ico', target: ['nsis'] },
}

await buildTalvek(backend)
await build({ config, publish: 'never' })
