/*
 * French wording for the welcome step: the encryption and local mode notes, and the errors of
 * signing in or creating a profile.
 */
import type { Texts } from '../measure.ts'
import { entry } from './entry.ts'

/**
 * The two handle errors reuse strings from `entry`, so rewording them there changes them here.
 */
export const welcome: Texts['welcome'] = {
  encryption: 'Chiffrement de bout en bout',
  localMode: 'Mode local : Supabase n’est pas connecté',
  errorInvalidHandle: entry.loginHelper,
  errorOccupiedHandle: entry.occupied,
  errorCheckHandle: 'Impossible de vérifier l’identifiant. Vérifiez votre connexion et réessayez.',
  errorCreateProfile: 'Impossible de créer le profil. Vérifiez votre connexion et réessayez.',
  errorProfilePending: 'Votre profil est en cours de création. Réessayez dans une seconde.',
  errorGeneric: 'Connexion impossible. Réessayez.',
}
