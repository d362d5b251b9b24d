/*
 * Puts a positioned HTML box into the element that holds a chart's SVG and hands it to two
 * callbacks from the properties. render must run before showDataFilter, since it finds the element
 * to which the box is added. At most one box is kept: showing, rendering again and destroying each
 * remove the one before.
 */
import Logger from '../../../framework/common/log/Logger.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import EventDispatch from '../../base/EventDispatch.ts';
import type { ManifestBundle } from '../../manifests/types.ts';
import NodeSelection from '../../svg/NodeSelection.ts';
import FlowConstant from '../FlowConstant.ts';

type Renderer = (element: NodeSelection, context: unknown) => void;

interface FilterRequest {
  dataCtx?: unknown;
  options?: { position?: { x?: number; y?: number } };
}

/** Writes text as these. */
const STYLE = { position: 'absolute', width: '160px', height: '30px', right: '0px' };

/** A small box over a flow's chart, which the application fills. */
export class DataFilter {
  static readonly bundle: ManifestBundle = {
    viz: [],
    module: [
      {
        id: FlowConstant.CONST_DATA_FILTER,
        properties: {
          visible: { supportedValueType: 'Boolean', defaultValue: false },
          preRender: { supportedValueType: 'Function' },
          postRender: { supportedValueType: 'Function' },
        },
        fn: DataFilter,
      },
    ],
    feeds: [],
  };

  _dispatch = new EventDispatch([
    'initialized',
    'startToInit',
    'selectData',
    'showDataFilter',
    'hideDataFilter',
  ]);
  _extensionDiv: HTMLElement | null = null;
  _properties: { visible?: boolean; preRender?: Renderer; postRender?: Renderer } = {};
  /** Holds the chart's picture. */
  _container: Element | null = null;

  properties(values?: DataFilter['_properties'] | null): unknown {
    if (values) {
      // Merges deeply into what is there, so a call can set one callback and keep the other.
      ObjectUtils.extend(true, this._properties, values);
    }
    return this._properties;
  }

  dispatch(dispatcher?: EventDispatch): unknown {
    if (!dispatcher) {
      return this._dispatch;
    }
    this._dispatch = dispatcher;
    return this;
  }

  render(selection: NodeSelection): void {
    this._container = selection.node()?.closest('svg')?.parentElement ?? null;
    this.hideDataFilter();
    // Raised last, when the container is known and an old box is gone.
    this._dispatch.initialized();
  }

  /** Stands in the upper right corner, unless the request has a position. */
  showDataFilter({ dataCtx, options }: FilterRequest): void {
    const box = document.createElement('div');

    // Has to come before the new box is stored, or the reference to the old one would be lost and
    // it would stay on the page.
    this.hideDataFilter();
    box.id = 'datafilter';
    Object.assign(box.style, STYLE);
    this._extensionDiv = box;
    this._dispatch.selectData({ name: 'selectData.chartview', data: dataCtx });

    if (options?.position) {
      const { x = 0, y = 0 } = options.position;
      // A coordinate left out counts as 0, so a position with only x = 10 gives left 10px and top
      // 0px.
      Object.assign(box.style, { left: `${x}px`, top: `${y}px` });
    }
    for (const fill of [this._properties.preRender, this._properties.postRender]) {
      // Each callback has its own try, so when preRender throws, postRender still runs and the box
      // is still added.
      try {
        fill?.(NodeSelection.of(box), dataCtx);
      } catch {
        Logger.error('ERROR in DataFilter callback');
      }
    }
    this._container?.append(box);
  }

  hideDataFilter(): void {
    this._extensionDiv?.remove();
    this._extensionDiv = null;
  }

  destroy(): void {
    this.hideDataFilter();
    this._dispatch.destroy?.();
  }
}

export default DataFilter;
