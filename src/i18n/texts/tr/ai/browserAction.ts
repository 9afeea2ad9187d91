/*
 * Turkish texts for an agent that fills in a meter reading on an official site and submits it
 * after confirmation. They also cover handing the browser to a person and finishing by hand.
 */
import { browserRuntime } from '../../en/ai/browserRuntime.ts'
import type { AiTexts } from '../../measure.ts'

/**
 * The texts keep three endings apart: submitted means the site confirmed, uncertain means the
 * button was pressed without a clear confirmation, and manualCompleted rests on the user's own
 * word. The spread stands last, so a key added above that also exists in browserRuntime would be
 * overwritten by the English text.
 */
export const browserAction: AiTexts['browserAction'] = {
  title: 'Sayaç değerini bildirme',
  siteCheck: 'Resmî siteyi kontrol edin',
  siteWarning: 'Veriler girilecek, ancak ikinci bir onay olmadan hiçbir şey gönderilmeyecek.',
  prepare: 'Kontrol et ve doldur',
  preparing: 'Form açılıyor ve kontrol ediliyor…',
  ready: 'Form dolduruldu',
  readyHint: 'Siteyi ve verileri kontrol edin. Henüz hiçbir şey gönderilmedi.',
  submit: 'Sayaç değerini gönder',
  confirmTitle: 'Sayaç değeri gönderilsin mi?',
  confirmMessage: 'Onayınızdan sonra ajan son düğmeye basacak.',
  humanRequired: 'İnsan yardımı gerekli',
  humanHint:
    'Siteyi açın ve CAPTCHA, giriş veya doğrulama kodunu elle tamamlayın. Ardından Done’ı seçip Talvek’e dönün. Sayaç değerini göndermeyin: bunu ajan yapacak.',
  openSite: 'Siteyi aç',
  submitted: 'Sayaç değeri gönderildi ve site bunu onayladı.',
  uncertain: 'Düğmeye basıldı, ancak site açık bir onay göstermedi.',
  error: 'Tarayıcıdaki işlem tamamlanamadı',
  help: 'Yardım et: CAPTCHA’yı tamamla',
  continueAfterHuman: 'Kontrol et ve devam et',
  manualReview: 'Resmî sitede tamamlayın',
  manualReviewHint: 'Doğrulama tarayıcınızda açık. Bilgileri orada girip gönderin, ardından Talvek’e dönün.',
  openAgain: 'Ortak oturumu yeniden aç',
  manualDone: 'Sayaç değerini gönderdim',
  manualCompleted: 'Elle tamamlandı',
  manualCompletedMessage: 'Kullanıcı, sayaç değerini resmî sitede kendisinin gönderdiğini onayladı.',
  ...browserRuntime, // not translated yet
}
