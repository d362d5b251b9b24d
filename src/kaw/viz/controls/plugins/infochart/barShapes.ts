/** The shapes that bars can have besides pictures: paths in a square of 100, by their ids. */
const barShapes: ReadonlyMap<string, string> = new Map([
  ['rectangle', 'M0,0H100V100H0Z'],
  ['triangle', 'M50,0L100,100H0Z'],
  ['trapezium', 'M25,0H75L100,100H0Z'],
  ['arrow', 'M50,0L100,30H75V100H25V30H0Z'],
  ['ellipse', 'M50,0A50,50 0 0,1 50,100A50,50 0 0,1 50,0Z'],
  ['diamond', 'M50,0L100,50L50,100L0,50Z'],
]);

export default barShapes;
