/** In fractions of the room that all tiles share. */
export type AlbumTile = { x: number; y: number; width: number; height: number }

export function albumTiles(count: number): AlbumTile[] {
  if (count === 2) return [tile(0, 0, 0.5, 1), tile(0.5, 0, 0.5, 1)]
  if (count === 3) return [tile(0, 0, 0.6, 1), tile(0.6, 0, 0.4, 0.5), tile(0.6, 0.5, 0.4, 0.5)]
  // Other counts fill rows of at most three; zero gives no tiles.
  const rows = Math.ceil(count / 3)
  const tiles: AlbumTile[] = []
  for (let row = 0; row < rows; row += 1) {
    // Shares what is left among the remaining rows, fuller ones first: 7 photos take 3 rows of 3,
    // 2 and 2.
    const here = Math.ceil((count - tiles.length) / (rows - row))
    for (let at = 0; at < here; at += 1) tiles.push(tile(at / here, row / rows, 1 / here, 1 / rows))
  }
  return tiles
}

const tile = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
