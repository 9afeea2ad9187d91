import address from '../../../assets/sounds/send-message.wav'

const VOLUME = 0.72

let players: HTMLAudioElement[] = []

/** Two players by turns: the sounds of quick writing overlap. A machine that can't play them stays silent. */
function play() {
  if (!players.length) players = [new Audio(address), new Audio(address)]
  players.reverse()
  const [player] = players
  player.volume = VOLUME
  player.currentTime = 0
  void player.play().catch(() => {})
}

/** The sent message is drawn first. */
export const playSendSound = () => void requestAnimationFrame(() => setTimeout(play))
