import type BaseComponent from '../components/BaseComponent.ts';
import type { Children, LayoutResult, RenderOptions } from '../components/contracts.ts';
import LayoutConfig from './LayoutConfig.ts';

export interface BaseLayoutKeys {
  container: BaseComponent | undefined;
  totalWidth: number;
  totalHeight: number;
  isFixedPadding: boolean;
}

/** What a container needs of its layout, whatever further settings that has. */
export interface Layout {
  readonly config: { add(values: { isFixedPadding: boolean }): void };
  layout(children: Children, options: RenderOptions): LayoutResult;
  destroy(): void;
}

/** The base of the algorithms that place a container's children. `Keys` are a subclass's settings. */
export class BaseLayout<Keys extends BaseLayoutKeys = BaseLayoutKeys> {
  readonly config = new LayoutConfig<Keys>();

  constructor(container?: BaseComponent) {
    this.config.add({ container, totalWidth: 0, totalHeight: 0 } as Partial<Keys>);
  }

  /** Where each child lies in the container. The base places none. */
  layout(_children: Children, _options?: RenderOptions): LayoutResult {
    return {};
  }

  destroy(): void {
    this.config.destroy();
  }

  _dictToArray<T>(dictionary: ReadonlyMap<string, T> | Readonly<Record<string, T>>): T[] {
    return dictionary instanceof Map ? [...dictionary.values()] : Object.values(dictionary);
  }
}

export default BaseLayout;
