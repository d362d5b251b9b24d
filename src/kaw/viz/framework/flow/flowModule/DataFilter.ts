import type Selection from '../../common/svg/Selection.ts';
import EventDispatch from '../../common/util/EventDispatch.ts';
import type Runtime from '../../core/Runtime.ts';

export interface FilterRequest {
  dataCtx?: unknown;
  options?: { position?: { x: number; y: number } };
}

type Renderer = (element: HTMLElement, context: unknown) => void;

/** A small box over a flow's chart, which the application fills through the tooltip's two renderers. */
export class DataFilter {
  static readonly EVENT_SHOW = 'showDataFilter';
  static readonly EVENT_HIDE = 'hideDataFilter';
  static readonly EVENT_SELECT_DATA = 'selectData';

  private _runtime?: Runtime;
  private readonly _dispatch = new EventDispatch(DataFilter.EVENT_SELECT_DATA);
  private _container?: Selection | null;
  private _box?: Selection<HTMLElement>;

  constructor(runtime: Runtime) {
    this._runtime = runtime;
    runtime.propertyManager().add({
      'tooltip.preRender': { defaultValue: null },
      'tooltip.postRender': { defaultValue: null },
    });
  }

  render(selection: Selection | null | undefined): void {
    if (selection) {
      this._container = selection.parent();
      this.hide();
    }
  }

  getDispatch(): EventDispatch {
    return this._dispatch;
  }

  /** The box stands in the upper right corner unless the request has a position. */
  show(request?: FilterRequest): void {
    this.hide();
    const box = this._container?.append('div', {
      id: 'datafilter',
      style: 'position:absolute;width:160px;height:30px;right:0px;top:0px',
    });
    const properties = this._runtime?.propertyManager();
    const preRender = properties?.get<Renderer | null>('tooltip.preRender');
    const postRender = properties?.get<Renderer | null>('tooltip.postRender');

    this._box = box;
    if (!box || !preRender || !postRender || !request?.dataCtx) {
      return;
    }
    const position = request.options?.position;

    preRender(box.node, request.dataCtx);
    postRender(box.node, request.dataCtx);
    if (position) {
      box.styles({ left: `${position.x}px`, top: `${position.y}px`, right: null });
    }
    this._dispatch.fire(DataFilter.EVENT_SELECT_DATA, { data: request.dataCtx });
  }

  hide(): void {
    this._box?.remove();
    this._box = undefined;
  }

  destroy(): void {
    this.hide();
    this._dispatch.destroy();
    this._runtime = undefined;
  }
}

export default DataFilter;
