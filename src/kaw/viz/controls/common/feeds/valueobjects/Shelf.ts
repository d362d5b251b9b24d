/** A place of the feeding panel, which fills one feed. */
export class Shelf {
  id: string | undefined;
  name: string | undefined;
  /** The group in which the panel shows it. */
  type: string | undefined;
  analysisType: string | undefined;
  feedItemType: string | undefined;
  capacity = 0;

  equals(other: Shelf | null | undefined): boolean {
    return (
      !!other &&
      this.id === other.id &&
      this.name === other.name &&
      this.type === other.type &&
      this.analysisType === other.analysisType &&
      this.feedItemType === other.feedItemType &&
      this.capacity === other.capacity
    );
  }
}
export default Shelf;
