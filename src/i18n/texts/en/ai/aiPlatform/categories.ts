/*
 * Gives the English names of the fields of work by which agents and tasks are sorted.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * A label may be wider than its key: legal reads "Legal & compliance".
 */
export const categories: AiTexts['aiPlatform']['categories'] = {
  all: 'All',
  marketing: 'Marketing',
  sales: 'Sales',
  content: 'Content',
  product: 'Product',
  development: 'Development',
  analytics: 'Analytics',
  research: 'Research',
  operations: 'Operations',
  support: 'Support',
  finance: 'Finance',
  legal: 'Legal & compliance',
  hr: 'HR',
  ecommerce: 'E-commerce',
  leadership: 'Leadership & office',
  other: 'Other',
}
