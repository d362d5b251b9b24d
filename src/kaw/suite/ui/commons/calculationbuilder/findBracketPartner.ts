import type { CalculationBuilderItem } from '../CalculationBuilderItem.ts';

/** The item that closes or opens the same pair of brackets. A function opens one. */
function findBracketPartner(
  items: CalculationBuilderItem[],
  index: number,
): CalculationBuilderItem | undefined {
  const levelOf = (item: CalculationBuilderItem | undefined) => {
    if (item?.getKey() === ')') {
      return -1;
    }
    return item && (item.getKey() === '(' || item._isFunction()) ? 1 : 0;
  };
  const direction = levelOf(items[index]);
  let depth = 0;

  for (let place = index; direction && items[place]; place += direction) {
    depth += levelOf(items[place]);
    if (depth === 0) {
      return items[place];
    }
  }
  return undefined;
}
export default findBracketPartner;
