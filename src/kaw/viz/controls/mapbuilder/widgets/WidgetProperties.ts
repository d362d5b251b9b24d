/*
 * Turns a layer's settings into labelled check boxes and raises the event that belongs to a click.
 * The rows are rebuilt when the layer type changes, while update() sets boxes by id.
 */
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import type { LayerSetting } from '../utils/UIHelper.ts';
import WidgetBase, { type Wrapped } from './WidgetBase.ts';

interface Config {
  settings: readonly LayerSetting[];
  showLegend?: boolean;
}

/** The check boxes of a layer. */
export class WidgetProperties extends WidgetBase<Config> {
  static {
    className(this, 'kaw.viz.controls.geo.widgets.WidgetProperties');
  }

  private readonly _boxes = new Map<string, Wrapped>();

  constructor(container$: Wrapped, config: Config) {
    super(container$, config);
    this.changeSetting(config.settings);
  }

  changeSetting(settings: readonly LayerSetting[]): void {
    // jQuery's empty() also drops the handlers of the old boxes, and the map is cleared so that no
    // id leads to a removed one.
    this._container$.empty();
    this._boxes.clear();
    for (const [index, setting] of settings.entries()) {
      // A setting of another type gets no row but still counts in the index.
      if (setting.type === 'check') {
        // the first is that of the legend
        this._addRow(setting).toggle(index > 0 || this._config.showLegend === true);
      }
    }
  }

  /** Ticks the boxes by the ids of their settings, without telling anybody. */
  update(values: Readonly<Record<string, boolean>>): void {
    for (const [id, value] of Object.entries(values)) {
      // Ids without a box are ignored. Setting the property fires no click, hence no event.
      this._boxes.get(id)?.prop('checked', value);
    }
  }

  private _addRow(setting: LayerSetting): Wrapped {
    const { id, name, value, event, checkedEvent, uncheckedEvent } = setting;
    const box$ = this._part('inline-block', 'input')
      .attr('type', 'checkbox')
      .prop('checked', value)
      .on('click', () => {
        // During a click the browser has already changed the box, so this is the new state. A
        // click on the text reaches the box through the label.
        const isTicked = !!box$.prop('checked');
        // The legend raises one of two events without data; a cluster box raises a single one, for
        // example with id 'markerCluster' and value true.
        if (checkedEvent && uncheckedEvent) {
          this._raise(isTicked ? checkedEvent : uncheckedEvent);
        } else if (event) {
          this._raise(event, { id, value: isTicked });
        }
      });
    this._boxes.set(id, box$);
    const text$ = this._part('inline-block property-text', 'span').text(LangManager.get(name));
    return this._part('property', 'label').append(box$, text$).appendTo(this._container$);
  }
}
export default WidgetProperties;
