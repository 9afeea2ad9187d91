export { MarketplaceListingScreen as default } from '../../../src/ai/market/listing/MarketplaceListingScreen.tsx'
