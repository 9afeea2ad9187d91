/*
 * Spanish wording for an agent that fills in a meter-reading form on a website. The texts go from
 * checking the site, through filling and a second confirmation, to submission. Side paths cover a
 * CAPTCHA or login that needs a person, and a reading the user sends by hand.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * submitted and uncertain differ in whether the site confirmed the reading, so uncertain must not
 * sound like success. The browserRuntime spread comes last, so a key it shares with the entries
 * above would replace the Spanish text; translated versions of its keys therefore have to follow
 * the spread.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Enviar lectura del contador',
  siteCheck: 'Comprueba el sitio oficial',
  siteWarning: 'Se introducirán los datos, pero no se enviará nada sin una segunda confirmación.',
  prepare: 'Comprobar y rellenar',
  preparing: 'Abriendo y comprobando el formulario…',
  ready: 'El formulario está relleno',
  readyHint: 'Revisa el sitio y los datos. Todavía no se ha enviado nada.',
  submit: 'Enviar lectura',
  confirmTitle: '¿Enviar la lectura?',
  confirmMessage: 'Tras la confirmación, el agente pulsará el botón final.',
  humanRequired: 'Se requiere ayuda humana',
  humanHint:
    'Abre el sitio y completa manualmente el CAPTCHA, inicio de sesión o código de verificación. Después selecciona Done y vuelve a Talvek. No envíes la lectura: lo hará el agente.',
  openSite: 'Abrir sitio',
  submitted: 'La lectura se ha enviado y el sitio lo ha confirmado.',
  uncertain: 'Se ha pulsado el botón, pero el sitio no ha mostrado una confirmación clara.',
  error: 'No se ha podido completar la acción en el navegador',
  help: 'Ayudar: completar el CAPTCHA',
  continueAfterHuman: 'Comprobar y continuar',
  manualReview: 'Termina en el sitio oficial',
  manualReviewHint:
    'La comprobación está abierta en el navegador. Termina allí de rellenar y enviar los datos y después vuelve a Talvek.',
  openAgain: 'Volver a abrir la sesión compartida',
  manualDone: 'He enviado la lectura',
  manualCompleted: 'Completado manualmente',
  manualCompletedMessage:
    'El usuario ha confirmado que ha enviado manualmente la lectura del contador en el sitio oficial.',
  ...browserRuntime, // not translated yet
}
