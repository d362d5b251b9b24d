/** The drawings that have been fetched, for all who ask. */
let loaded: Record<string, string> = Object.create(null);

/** Fetches the drawings of the library. */
export class ShapeFactory {
  async getShapeById(id: string): Promise<string> {
    if (loaded[id] === undefined) {
      const folder = kaw.ui.require.toUrl('kaw/suite/ui/commons/statusindicator');
      const response = await fetch(`${folder}/shapes/${encodeURIComponent(id)}.svg`);
      if (!response.ok) {
        throw response;
      }
      loaded[id] = await response.text();
    }
    return loaded[id];
  }

  _getLoadedShapes(): Record<string, string> {
    return loaded;
  }

  _removeAllLoadedShapes(): void {
    loaded = Object.create(null);
  }
}
export default ShapeFactory;
