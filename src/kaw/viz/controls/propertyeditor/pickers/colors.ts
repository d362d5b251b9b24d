/** Never in the list of recent colours, as they are always at hand. */
const EXCLUDED: readonly string[] = ['transparent', '#000000', '#FFFFFF', 'rgba(0,0,0,1)'];
const MOST_RECENT = 10;

/** The colours that all colour pickers offer. */
const colors = {
  palette: [
    '#000000',
    '#595959',
    '#A6A6A6',
    '#D9D9D9',
    '#FFFFFF',
    '#2F7ED8',
    '#1F4E8C',
    '#12A2B8',
    '#2E9E5B',
    '#8FBF3F',
    '#F2C037',
    '#D9730D',
    '#CC3D3D',
    '#B8417D',
    '#7B52AB',
  ] as readonly string[],

  /** Those that the users have picked, the latest first. */
  recent: [] as string[],

  /** Answers whether the colour is one that is kept. */
  remember(color: string): boolean {
    if ([...colors.palette, ...EXCLUDED].includes(color)) {
      return false;
    }
    const others = colors.recent.filter((other) => other !== color);
    colors.recent.splice(0, Number.POSITIVE_INFINITY, color, ...others);
    colors.recent.length = Math.min(colors.recent.length, MOST_RECENT);
    return true;
  },
};

export default colors;
