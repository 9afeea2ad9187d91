/*
 * French wording for an agent that fills in a meter-reading form on a website. The user checks the
 * site, the form is filled, and a second confirmation comes before anything is sent. Other texts
 * hand over to a person for a CAPTCHA or login, or let the user finish by hand.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * readyHint promises that nothing has been sent yet, so it fits only before the final click;
 * uncertain covers a click the site did not clearly confirm. Because the browserRuntime spread
 * stands last, any key it shares with the entries above would take its value from there, not from
 * the French text.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Envoi du relevé de compteur',
  siteCheck: 'Vérifiez le site officiel',
  siteWarning: 'Les données seront saisies, mais rien ne sera envoyé sans une deuxième confirmation.',
  prepare: 'Vérifier et remplir',
  preparing: 'Ouverture et vérification du formulaire…',
  ready: 'Le formulaire est rempli',
  readyHint: 'Vérifiez le site et les données. Rien n’a encore été envoyé.',
  submit: 'Envoyer le relevé',
  confirmTitle: 'Envoyer le relevé ?',
  confirmMessage: 'Après confirmation, l’agent cliquera sur le dernier bouton.',
  humanRequired: 'Intervention humaine requise',
  humanHint:
    'Ouvrez le site et terminez manuellement le CAPTCHA, la connexion ou le code de vérification. Sélectionnez ensuite Done et revenez à Talvek. N’envoyez pas le relevé : l’agent s’en chargera.',
  openSite: 'Ouvrir le site',
  submitted: 'Le relevé a été envoyé et le site l’a confirmé.',
  uncertain: 'L’agent a cliqué sur le bouton, mais le site n’a pas affiché de confirmation claire.',
  error: 'L’action dans le navigateur n’a pas pu aboutir',
  help: 'Aider : compléter le CAPTCHA',
  continueAfterHuman: 'Vérifier et continuer',
  manualReview: 'Terminez sur le site officiel',
  manualReviewHint:
    'La vérification est ouverte dans le navigateur. Terminez-y la saisie et l’envoi, puis revenez à Talvek.',
  openAgain: 'Rouvrir la session partagée',
  manualDone: 'J’ai envoyé le relevé',
  manualCompleted: 'Terminé à la main',
  manualCompletedMessage:
    'L’utilisateur a confirmé avoir envoyé lui-même le relevé de compteur sur le site officiel.',
  ...browserRuntime, // not translated yet
}
