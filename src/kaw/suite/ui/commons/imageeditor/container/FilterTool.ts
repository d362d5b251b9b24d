/** Changes the colours. A filter is previewed as soon as it is chosen. */
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import type { FilterEntry } from './viewData.ts';

const ENTRIES = '/filter/filters';
const SELECTED = '/filter/selectedFilter';

export class FilterTool {
  readonly _container: ImageEditorContainer;

  constructor(container: ImageEditorContainer) {
    this._container = container;
  }

  start(): void {
    this._chooseNone();
  }

  reset(): void {
    this._chooseNone();
  }

  apply(): void {
    this._chooseNone();
  }

  choose(entry: FilterEntry): void {
    this._resetValues();
    this._container._model.setProperty(SELECTED, entry);
    this._container._editor.cancelPreview();
    this.setValue(entry.value);
  }

  setValue(value: number): void {
    const { type }: FilterEntry = this._container._model.getProperty(SELECTED);
    this._container._editor[type](value, true);
  }

  /** The picture shows no preview, so no filter may look as if it were in force. */
  _chooseNone(): void {
    const { _model: model, _panel: panel } = this._container;
    this._resetValues();
    model.setProperty(SELECTED, null);
    panel.lists.select(ENTRIES);
  }

  _resetValues(): void {
    const { _model: model } = this._container;
    for (const [index, { defaultValue }] of model.getProperty(ENTRIES).entries()) {
      model.setProperty(`${ENTRIES}/${index}/value`, defaultValue);
    }
    // the selected one is bound by a path of its own
    model.checkUpdate(true);
  }
}
export default FilterTool;
