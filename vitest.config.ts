import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

// `unit` runs side by side; `journeys` opens real windows, for two files at once. `dev/tests.ts` sorts them further.
export default defineConfig({
  plugins: [react()],
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{app,src,routes,supabase,dev,bench}/**/*.test.{ts,tsx}'],
          exclude: ['dev/runtime/**'],
          testTimeout: 20_000,
          hookTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['{e2e,dev/runtime}/**/*.test.ts'],
          maxWorkers: 2,
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 10_000 } }, // a busy machine draws late
        },
      },
    ],
  },
})
