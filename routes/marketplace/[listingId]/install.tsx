export { MarketplaceInstallScreen as default } from '../../../src/ai/market/install/MarketplaceInstallScreen.tsx'
