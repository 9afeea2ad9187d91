/*
 * Portuguese wording for an agent that enters a meter reading on an official site. Preparing the
 * form and sending it are separate stages with a confirmation between them, and other texts cover
 * human help and finishing by hand. The remaining keys come in English from `browserRuntime`.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * `siteWarning`, `readyHint` and `confirmMessage` together promise that nothing is sent before the
 * second confirmation, so a change to that flow touches all three. `manualCompletedMessage`
 * reports the user's own word, not a confirmation from the site. Place translations of
 * `browserRuntime` keys after its spread, because later properties win.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Enviar leitura do contador',
  siteCheck: 'Verifique o site oficial',
  siteWarning: 'Os dados serão introduzidos, mas nada será enviado sem uma segunda confirmação.',
  prepare: 'Verificar e preencher',
  preparing: 'A abrir e a verificar o formulário…',
  ready: 'O formulário está preenchido',
  readyHint: 'Verifique o site e os dados. Ainda não foi enviado nada.',
  submit: 'Enviar leitura',
  confirmTitle: 'Enviar a leitura?',
  confirmMessage: 'Após a confirmação, o agente premirá o botão final.',
  humanRequired: 'É necessária ajuda humana',
  humanHint:
    'Abra o site e conclua manualmente o CAPTCHA, início de sessão ou código de verificação. Depois selecione Done e volte ao Talvek. Não envie a leitura: o agente tratará disso.',
  openSite: 'Abrir site',
  submitted: 'A leitura foi enviada e o site confirmou.',
  uncertain: 'O botão foi premido, mas o site não mostrou uma confirmação clara.',
  error: 'Não foi possível concluir a ação no navegador',
  help: 'Ajudar: concluir o CAPTCHA',
  continueAfterHuman: 'Verificar e continuar',
  manualReview: 'Conclua no site oficial',
  manualReviewHint:
    'A verificação está aberta no navegador. Conclua aí o preenchimento e o envio e depois volte ao Talvek.',
  openAgain: 'Abrir novamente a sessão partilhada',
  manualDone: 'Já enviei a leitura',
  manualCompleted: 'Concluído manualmente',
  manualCompletedMessage:
    'O utilizador confirmou que enviou manualmente a leitura do contador no site oficial.',
  ...browserRuntime, // not translated yet
}
