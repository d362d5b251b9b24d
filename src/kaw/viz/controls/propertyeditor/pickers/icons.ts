import barShapes from '../../plugins/infochart/barShapes.ts';

/** A graphic that can be picked. */
export interface IconEntry {
  id: string;
  svg: string;
  /** "shape" for one that the chart draws by its id. */
  type?: string;
}

/** A picked one: the id of a shape, or the markup of a picture. */
export interface IconRef {
  type: 'shape' | 'svg';
  value: string;
}

/** The shapes of bars. */
const shapes: readonly IconEntry[] = [...barShapes].map(([id, path]) => ({
  id,
  type: 'shape',
  svg: `<svg viewBox="0 0 100 100"><path fill="#000" d="${path}"/></svg>`,
}));

const icon = (id: string, content: string): IconEntry => ({
  id,
  type: 'svg',
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${content}</svg>`,
});

/** What hosts get that bring no icons of their own. */
const defaultIcons: readonly IconEntry[] = [
  icon('circle', '<circle cx="50" cy="50" r="50"/>'),
  icon('square', '<path d="M0,0H100V100H0Z"/>'),
  icon('diamond', '<path d="M50,0L100,50L50,100L0,50Z"/>'),
  icon('triangle', '<path d="M50,0L100,100H0Z"/>'),
  icon('star', '<path d="M50,2L64,36L100,38L72,61L81,96L50,77L19,96L28,61L0,38L36,36Z"/>'),
  icon('person', '<circle cx="50" cy="22" r="20"/><path d="M12,100V76Q12,48 50,48T88,76V100Z"/>'),
  icon('house', '<path d="M50,4L100,50H86V98H60V66H40V98H14V50H0Z"/>'),
];

const icons = { shapes, defaultIcons };

export default icons;
