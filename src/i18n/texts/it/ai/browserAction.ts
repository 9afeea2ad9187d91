/*
 * Italian wording for an agent that fills in a meter reading on a website and sends it once the
 * user confirms. The texts follow that path from site check to result, with side branches for
 * human help and for finishing by hand. Keys from `browserRuntime` are merged in at the end in
 * English.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The spread comes last, so a key that also stands in `browserRuntime` takes its value from there;
 * a translation of such a key belongs below the spread. `humanHint` tells the user not to send the
 * reading, while `manualReviewHint` asks them to send it themselves, so the two must not be
 * swapped.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Invio della lettura del contatore',
  siteCheck: 'Controlla il sito ufficiale',
  siteWarning: 'I dati verranno inseriti, ma senza una seconda conferma non sarà inviato nulla.',
  prepare: 'Controlla e compila',
  preparing: 'Apertura e controllo del modulo…',
  ready: 'Il modulo è compilato',
  readyHint: 'Controlla il sito e i dati. Non è stato ancora inviato nulla.',
  submit: 'Invia la lettura',
  confirmTitle: 'Inviare la lettura?',
  confirmMessage: 'Dopo la conferma, l’agente premerà il pulsante finale.',
  humanRequired: 'Serve assistenza umana',
  humanHint:
    'Apri il sito e completa manualmente CAPTCHA, accesso o codice di verifica. Poi seleziona Done e torna a Talvek. Non inviare la lettura: ci penserà l’agente.',
  openSite: 'Apri il sito',
  submitted: 'La lettura è stata inviata e il sito l’ha confermata.',
  uncertain: 'Il pulsante è stato premuto, ma il sito non ha mostrato una conferma chiara.',
  error: 'Impossibile completare l’azione nel browser',
  help: 'Aiuta: completa il CAPTCHA',
  continueAfterHuman: 'Controlla e continua',
  manualReview: 'Completa sul sito ufficiale',
  manualReviewHint:
    'La verifica è aperta nel browser. Completa lì l’inserimento e l’invio, poi torna a Talvek.',
  openAgain: 'Riapri la sessione condivisa',
  manualDone: 'Ho inviato la lettura',
  manualCompleted: 'Completato a mano',
  manualCompletedMessage:
    'L’utente ha confermato di aver inviato a mano la lettura del contatore sul sito ufficiale.',
  ...browserRuntime, // not translated yet
}
