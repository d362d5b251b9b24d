/**
 * Other users add and delete rows while a list grows. What the server sends next then doesn't follow the rows that
 * are known: one comes again, or one is left out. A page tells of it when it is compared with them.
 */
import type { ODataListBinding } from '../ODataListBinding.ts';
import type { SkipAndTop } from './RowWindow.ts';

/** The key of a row that stands elsewhere already, or a number of rows that is no longer true. */
export type MoveSign = string | number;

export class MovedRows {
  private readonly binding: ODataListBinding;
  /** Of a server that repeats its keys or counts wrongly, the same sign means nothing the next time. */
  private readonly settled = new Set<MoveSign>();

  constructor(binding: ODataListBinding) {
    this.binding = binding;
  }

  /** The count is what the server has said along with the page; an empty page ends the list without it. */
  findSigns(range: SkipAndTop, keys: string[], count: number | undefined): MoveSign[] {
    const { bLengthFinal, iLength } = this.binding;
    const others = new Set(this.getOthers(range));
    const isShorter = count === undefined ? !keys.length : count < iLength;
    const signs: MoveSign[] = keys.filter((key) => others.has(key));
    if (others.size && bLengthFinal && isShorter) {
      signs.push(iLength);
    }
    return signs.filter((sign) => !this.settled.has(sign));
  }

  /** The range together with the known rows of the window for which it is read. */
  withView({ skip, top }: SkipAndTop): SkipAndTop {
    const { binding } = this;
    const created = binding.isFirstCreateAtEnd() ? 0 : binding._getCreatedContexts().length;
    const first = (binding.iLastStartIndex ?? 0) - created;
    const length = binding.iLastLength || binding._getMaximumLength();
    const start = Math.max(0, Math.min(first, skip));
    const end = Math.max(skip + top, Math.min(first + length, binding.aKeys.length));
    return { skip: start, top: end - start };
  }

  /**
   * Where a list is read anew, as for another order, and ends before its former length, an empty page behind it
   * says nothing more: none of its rows has moved since.
   */
  noteEnd(range: SkipAndTop, keys: string[]): void {
    if (keys.length < range.top && !this.getOthers(range).length) {
      this.settled.add(this.binding.iLength);
    }
  }

  /** The rows have been read again, and whatever they are now is right. */
  settle(signs: MoveSign[]): void {
    for (const sign of signs) {
      this.settled.add(sign);
    }
  }

  forget(): void {
    this.settled.clear();
  }

  /** The known rows outside the range. */
  private getOthers({ skip, top }: SkipAndTop): string[] {
    return this.binding.aKeys.filter((_key, index) => index < skip || index >= skip + top);
  }
}
export default MovedRows;
