import { useEffect, useEffectEvent, useState } from 'react'

/**
 * The address of a film that begins with its first picture, once all of it is here. Pictures with one address move
 * together, so each play gets its own.
 */
export function usePlay(
  file: string | undefined,
  { play, onError }: { play: string; onError: () => void },
): string | undefined {
  const [playing, setPlaying] = useState<{ play: string; uri: string }>()
  const fail = useEffectEvent(onError)
  useEffect(() => {
    if (!file) return undefined
    const watching = new AbortController()
    const { signal } = watching
    let uri: string | undefined
    async function begin(address: string) {
      const response = await fetch(address, { cache: 'force-cache', signal })
      if (!response.ok) throw new Error('emoji_asset_unavailable')
      const film = await response.blob()
      if (signal.aborted) return
      uri = URL.createObjectURL(film)
      setPlaying({ play, uri })
    }
    begin(file).catch(() => signal.aborted || fail())
    return () => {
      watching.abort()
      if (uri) URL.revokeObjectURL(uri)
      setPlaying(undefined)
    }
  }, [file, play])
  return file && playing?.play === play ? playing.uri : undefined
}
