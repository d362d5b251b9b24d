/**
 * Remembers where the pages of a collection have led, for services that never come to an end: they lead in circles, or
 * to ever more pages.
 */

/** A server that has more pages than that for a whole collection is not asked for the rest. */
const MAX_PAGES = 1000;

/** A server that sends more pages without rows than that is believed to have no more. */
const MAX_EMPTY_PAGES = 50;

export class PageTrail {
  /** Where each page began, by the address that the server gave for the next one. */
  private readonly starts = new Map<string, number>();

  forget(): void {
    this.starts.clear();
  }

  /** To be asked once for each page that is read by its position. */
  isEndless(next: string, start: number, isWholeCollection: boolean): boolean {
    const leadsBack = this.leadsBack(next, start);
    this.starts.set(next, start);
    return leadsBack || (isWholeCollection && this.starts.size >= MAX_PAGES);
  }

  /** The same for a read that goes from address to address: the pages without rows all begin at one position. */
  isEndlessWay(next: string, start: number, way: string[], rowCount: number): boolean {
    return (
      way.includes(next) ||
      this.leadsBack(next, start) ||
      way.length >= Math.min(MAX_PAGES, rowCount + MAX_EMPTY_PAGES)
    );
  }

  /** A page may be read again, and then leads to the same address. */
  private leadsBack(next: string, start: number): boolean {
    return (this.starts.get(next) ?? start) !== start;
  }
}
export default PageTrail;
