/*
 * French wording for signing in with a phone number and for what surrounds it. The user sends a
 * text message from the phone while the screen waits for the number to be confirmed. Other entries
 * cover linking a number to an existing account, adding a password, finding acquaintances through
 * contacts, and approving a new device from one already signed in. The texts keep one rule
 * throughout: a text message alone does not bring back conversations, which takes a password or
 * another connected device.
 */
import type { Texts } from '../measure.ts'

/**
 * Limits are plain text and must be edited with the rules they describe: 8 to 128 characters for a
 * password (the 8 also stands in passwordLabel), 10 minutes for the code, 1 to 80 characters for a
 * name, 2,000 contact numbers. {{code}} occurs in both approvalHint and waitApproval so the user
 * can compare it on two devices; dropping it from either defeats the comparison. The top-level
 * unavailable says phone sign-in is coming soon, while errors.unavailable reports a failed
 * attempt. Keys under errors use underscores and must keep that exact spelling.
 */
export const phoneAuth: Texts['phoneAuth'] = {
  peopleSearch: 'Nom ou identifiant',
  loginIdentifier: 'Identifiant ou numéro de téléphone',
  passwordLoginHint:
    'Connectez-vous avec votre identifiant ou votre numéro associé et votre mot de passe. Sans SMS.',
  phoneProfileHint: 'Votre numéro est confirmé. Votre compte est disponible sur vos appareils connectés.',
  copyPhone: 'Copier le numéro de téléphone',
  findPeopleHint: 'Trouvez des personnes par leur nom, leur identifiant ou parmi vos contacts.',
  fromContacts: 'Dans vos contacts',
  writeTo: 'Écrire à {{name}}',
  passwordTitle: 'Ajoutez un mot de passe',
  passwordHint:
    'Connectez-vous avec votre identifiant ou votre numéro associé et votre mot de passe. Sans SMS.',
  passwordLabel: 'Mot de passe (8 caractères minimum)',
  passwordRepeat: 'Répétez le mot de passe',
  passwordMismatch: 'Les mots de passe ne correspondent pas',
  passwordLength: 'Utilisez de 8 à 128 caractères.',
  continueWithoutPassword: 'Continuer sans mot de passe',
  noPasswordHint: 'Sans mot de passe, il vous faudra un autre appareil connecté pour vous reconnecter.',
  signOutNoBackup:
    'Un SMS ne suffit pas pour retrouver vos discussions. Pour vous reconnecter, il vous faut un mot de passe ou une approbation depuis un autre appareil où ce compte est encore ouvert. Si vous n’avez pas d’autre appareil connecté, ajoutez un mot de passe avant de vous déconnecter.',
  title: 'Connexion par téléphone',
  tab: 'Téléphone',
  subtitle: 'Vos conversations, en toute sécurité',
  phone: 'Numéro de téléphone avec indicatif du pays',
  start: 'Continuer',
  beforeStartDesktop:
    'Gardez cet écran ouvert. Vous enverrez un SMS de vérification depuis votre téléphone et cet appareil le contrôlera automatiquement.',
  instructionsDesktop:
    '1. Ouvrez l’application SMS sur votre téléphone.\n2. Depuis le {{phone}}, envoyez le texte ci-dessous au numéro Talvek affiché ici. Copiez-le tel quel.\n3. Gardez cet écran ouvert : la confirmation se poursuivra automatiquement.',
  recipient: 'Talvek – vérification du numéro',
  copyRecipient: 'Copier le numéro Talvek',
  codeHint:
    'Le code à usage unique est inséré automatiquement et reste valable 10 minutes. Ne modifiez pas le texte du SMS.',
  cost: 'SMS au tarif de votre opérateur. Un envoi vers un autre pays peut coûter plus cher.',
  copy: 'Copier le texte du SMS',
  copied: 'Copié',
  waiting: 'En attente de votre SMS…',
  verified: 'Numéro confirmé',
  finish: 'Continuer',
  expired: 'La demande a expiré. Recommencez.',
  change: 'Utiliser un autre numéro',
  unavailable:
    'La connexion par téléphone arrive bientôt. Si vous avez déjà un compte, connectez-vous avec votre identifiant et votre mot de passe ou depuis un appareil connecté.',
  oldAccount:
    'Vous avez déjà un compte ? Connectez-vous d’abord, puis associez votre numéro dans les réglages pour garder vos discussions.',
  linkTitle: 'Associer un numéro de téléphone',
  linkHint: 'Votre compte, vos discussions et vos appareils connectés restent en place.',
  linked: 'Numéro de téléphone associé',
  recovery:
    'Saisissez le mot de passe de votre profil pour restaurer vos clés de discussion sur cet appareil.',
  nameTitle: 'Comment vous appelez-vous ?',
  name: 'Votre nom',
  save: 'Continuer',
  contactsTitle: 'Retrouvez vos connaissances',
  contactsHint:
    'Avec votre autorisation, Talvek compare les numéros de vos contacts. Les noms restent sur votre appareil. Vous pouvez passer cette étape.',
  contactsAllow: 'Chercher dans mes contacts',
  contactsUnavailable:
    'L’accès aux contacts nécessite la nouvelle application mobile. Vous pouvez continuer et trouver des personnes par leur identifiant.',
  contactsDenied: 'L’accès aux contacts n’a pas été accordé. Vous pouvez continuer sans.',
  discoverable: 'Les personnes qui ont mon numéro peuvent me trouver',
  contactsEmpty: 'Aucune connaissance trouvée pour l’instant.',
  contactsManage: 'Contacts et visibilité du numéro',
  removeContacts: 'Supprimer les numéros envoyés',
  done: 'Voir mes discussions',
  back: 'Retour',
  phoneLabel: 'Numéro de téléphone',
  backupHint:
    'Ajoutez un mot de passe de secours dans les réglages pour retrouver votre compte et vos clés de discussion si vous perdez tous vos appareils connectés.',
  connectedDevice: 'Se connecter avec un autre appareil',
  deviceCodeTitle: 'Saisissez le code de connexion',
  deviceCodeHint: 'Sur un appareil connecté, ouvrez Talvek → Profil → Connecter un appareil.',
  approvalTitle: 'Est-ce bien vous ?',
  approvalHint:
    'Appareil : {{device}}. Comparez le code {{code}} sur votre nouvel appareil. N’autorisez que votre propre demande : elle donne accès au compte et aux clés de discussion.',
  approve: 'Autoriser',
  reject: 'Refuser',
  denied: 'La demande a été refusée ou a expiré. Aucun accès n’a été accordé.',
  waitApproval:
    'Ouvrez Talvek sur un appareil connecté et approuvez cette connexion. Code à comparer : {{code}}.',
  errors: {
    password_login_failed: 'Numéro ou mot de passe incorrect.',
    unavailable: 'Connexion impossible. Réessayez.',
    invalid_phone: 'Saisissez le numéro complet, en commençant par + et l’indicatif du pays.',
    expired: 'La demande a expiré. Recommencez.',
    rate_limited: 'Trop de tentatives. Réessayez plus tard.',
    phone_in_use:
      'Ce numéro est associé à un autre compte. Les comptes ne peuvent pas être fusionnés automatiquement.',
    phone_already_linked: 'Un autre numéro est déjà associé à ce compte.',
    unauthorized: 'Connectez-vous d’abord à votre compte.',
    use_link: 'Associez votre numéro depuis les réglages de votre compte actuel.',
    retry_later: 'La confirmation est encore en cours. Réessayez dans un instant.',
    invalid_name: 'Saisissez un nom de 1 à 80 caractères.',
    phone_required: 'Associez d’abord votre numéro de téléphone.',
    invalid_contacts: 'Sélectionnez 2 000 numéros au maximum.',
  },
}
