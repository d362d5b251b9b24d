import CSSConst from '../../common/constants/CSSConst.ts';
import EventDispatcher from '../../common/EventDispatcher.ts';
import createPart from '../../common/utils/createPart.ts';
import GeoEvent from '../events/GeoEvent.ts';

export type Wrapped = JQuery<HTMLElement>;

/** A small control inside the map builder, which builds its parts into an element of its owner. */
export class WidgetBase<Config extends object = object> extends EventDispatcher {
  readonly _container$: Wrapped;
  readonly _config: Config;

  constructor(container$: Wrapped, config: Config = {} as Config) {
    super();
    this._container$ = container$;
    this._config = config;
  }

  /** A new element with the classes of the map builder. */
  _part(names: string, tag?: string): Wrapped {
    return createPart(
      names
        .split(' ')
        .map((name) => CSSConst.MAPBUILDER_PREFIX + name)
        .join(' '),
      tag,
    );
  }

  _raise(type: string, data?: object): void {
    this._dispatchEvent(new GeoEvent(type, this, data));
  }
}
export default WidgetBase;
