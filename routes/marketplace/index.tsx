export { MarketplaceScreen as default } from '../../src/ai/market/MarketplaceScreen.tsx'
