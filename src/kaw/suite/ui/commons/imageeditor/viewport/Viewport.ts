/**
 * The picture on the screen: how large it is shown, what is seen of it, and the handles by which the
 * user gives it another size. The root element scrolls, and the inner container in it is as large as the
 * picture is shown.
 */
import dragByFinger from '../../../../../ui/dom/dragByFinger.ts';
import jQuery from '../../../../../ui/dom/interactions.ts';
import PageGeometry from '../../../../../ui/dom/PageGeometry.ts';
import type { ControlEvent } from '../../../../../ui/events/ControlEvent.ts';
import type { ImageEditor } from '../ImageEditor.ts';
import type { Region } from '../picture/Picture.ts';
import resizeHandles from './resizeHandles.ts';
import zoomLevels from './zoomLevels.ts';

/** In pixels of the picture at a zoom of 100, from its top left corner. 0 and none stand for the centre. */
export interface Focus {
  x?: number;
  y?: number;
}

const RESIZING = 'kawSuiteUiCommonsImageEditorCanvasResize';
/** Those of the crop rectangle, too. */
const HANDLES = ['HandlerContainer', 'DragHandlerContainer'].map(
  (name) => `.kawSuiteUiCommonsImageEditor${name}`,
);
const TOUCHES = 'touchstart touchmove touchend touchcancel';

export class Viewport {
  readonly _editor: ImageEditor;
  _stopPanning: (() => void) | undefined;

  constructor(editor: ImageEditor) {
    this._editor = editor;
  }

  destroy(): void {
    this._stopPanning?.();
    this.removeInteractions();
  }

  get container(): HTMLElement | null {
    return this._editor.getDomRef('canvasInnerContainer');
  }

  // interactions

  addInteractions(): void {
    const container = this.container!;
    const { _oCanvas: canvas } = this._editor;
    let shownWidth = 0;
    let shownHeight = 0;

    jQuery(container).resizable({
      containment: 'parent',
      aspectRatio: this._editor.getKeepResizeAspectRatio(),
      handles: resizeHandles.find(container, 'TransformHandlers'),
      start: (_event, { position, size }) => {
        ({ width: shownWidth, height: shownHeight } = size);
        canvas.classList.add(RESIZING);
        canvas.style.transform = '';
        jQuery(container).css({ ...position, ...size });
      },
      stop: (_event, { size }) => {
        const { width, height } = canvas;
        canvas.classList.remove(RESIZING);
        this._editor.setSize(
          (size.width * width) / shownWidth,
          (size.height * height) / shownHeight,
          true,
        );
        this._editor.fireSizeChanged({
          width: this._editor.getPreviewWidth(),
          height: this._editor.getPreviewHeight(),
          originalWidth: width,
          originalHeight: height,
        });
      },
    } as JQueryUI.ResizableOptions);
    // elsewhere on the picture a finger scrolls it, or the page
    dragByFinger(this._findHandles());
    this._editor.getDomRef()!.onwheel = (event) => this._onMouseWheel(event);
  }

  removeInteractions(): void {
    const container = jQuery(this.container ?? []);
    if (container.resizable('instance')) {
      container.resizable('destroy');
      this._findHandles().off(TOUCHES);
    }
  }

  _findHandles(): JQuery {
    return jQuery(this.container!).find(HANDLES.join());
  }

  keepRatio(isKept: boolean): void {
    const container = jQuery(this.container ?? []);
    if (container.resizable('instance')) {
      container.resizable('option', 'aspectRatio', isKept);
    }
  }

  // size

  /** Shows the canvas as large as the zoom says, in the middle if there is more room. */
  refresh(): void {
    const { container } = this;
    const { _oCanvas: canvas, _fZoom: zoom } = this._editor;
    const [width, height] = [canvas.width, canvas.height].map((side) => (side * zoom) / 100);

    canvas.style.transform = `scale(${zoom / 100})`;
    if (container) {
      Object.assign(container.style, {
        width: `${width}px`,
        height: `${height}px`,
        left: `max(0px, 50% - ${width / 2}px)`,
        top: `max(0px, 50% - ${height / 2}px)`,
      });
    }
  }

  /** The point of the focus stays where it is on the screen. */
  setZoom(level: number, { x = 0, y = 0 }: Focus = {}): void {
    const editor = this._editor;
    const root = editor.getDomRef();
    const old = editor._fZoom;
    const zoom = zoomLevels.normalise(level);
    editor._fZoom = zoom;

    if (!root || !editor._isReady()) {
      this.refresh();
      return;
    }
    const before = PageGeometry.boxOf(this.container!);
    const centre = centreOf(root);
    const point = {
      x: x || ((centre.x - before.x) / old) * 100,
      y: y || ((centre.y - before.y) / old) * 100,
    };
    this.refresh();

    const after = PageGeometry.boxOf(this.container!);
    root.scrollLeft += after.x - before.x + (point.x * (zoom - old)) / 100;
    root.scrollTop += after.y - before.y + (point.y * (zoom - old)) / 100;

    if (editor.getScaleCropArea()) {
      editor._cropFrame.scale(old, zoom);
    }
    editor._cropFrame.refreshLook();
  }

  /** All of the picture, but no larger than it is. */
  zoomToFit(): void {
    const root = this._editor.getDomRef();
    const { width, height } = this._editor._oCanvas;
    if (root?.clientWidth && root.clientHeight && width && height) {
      const fitting = Math.min(root.clientWidth / width, root.clientHeight / height, 1);
      // rounded down, or scroll bars would come
      this.setZoom(Math.floor(fitting * 10_000) / 100);
    }
  }

  // coordinates

  /** What an element lies over. */
  regionOf(element: Element): Region {
    const { x, y, width, height } = element.getBoundingClientRect();
    const canvas = this._editor._oCanvas.getBoundingClientRect();
    return this.toImage({ x: x - canvas.x, y: y - canvas.y, width, height });
  }

  /** Zeros while there is nothing on the screen. */
  toImage(region: Region): Region {
    const [horizontal, vertical] = this._pixelsPerPoint();
    return scale(region, horizontal, vertical);
  }

  toScreen(region: Region): Region {
    const [horizontal, vertical] = this._pixelsPerPoint();
    return scale(region, horizontal && 1 / horizontal, vertical && 1 / vertical);
  }

  _pixelsPerPoint(): [horizontal: number, vertical: number] {
    const { _oCanvas: canvas } = this._editor;
    const { width, height } = canvas.getBoundingClientRect();
    const isShown = this._editor._isReady() && width > 0 && height > 0;
    return isShown ? [canvas.width / width, canvas.height / height] : [0, 0];
  }

  // mouse

  /** Without the Ctrl key the page scrolls. */
  _onMouseWheel(event: WheelEvent): void {
    const editor = this._editor;
    if (!event.ctrlKey || !editor._isReady()) {
      return;
    }
    event.preventDefault();
    const { x, y } = PageGeometry.boxOf(this.container!);
    const pageZoom = PageGeometry.zoom();
    const focus = {
      x: ((event.clientX / pageZoom - x) / editor._fZoom) * 100,
      y: ((event.clientY / pageZoom - y) / editor._fZoom) * 100,
    };
    const step = event.deltaY > 0 ? zoomLevels.above : zoomLevels.below;
    this.setZoom(step(editor._fZoom), focus);
    editor.fireZoomChanged({ zoom: editor._fZoom });
  }

  /** The picture follows the mouse until the button is let go, wherever that happens. */
  startPanning(event: ControlEvent): void {
    const root = this._editor.getDomRef();
    if (!root || event.button || ![root, this._editor._oCanvas].includes(event.target)) {
      return;
    }
    event.preventDefault();
    this._stopPanning?.();
    let { clientX: x = 0, clientY: y = 0 } = event;

    const move = ({ clientX, clientY }: MouseEvent) => {
      root.scrollLeft -= (clientX - x) / PageGeometry.zoom();
      root.scrollTop -= (clientY - y) / PageGeometry.zoom();
      [x, y] = [clientX, clientY];
    };
    const stop = () => {
      document.removeEventListener('mousemove', move);
      document.removeEventListener('mouseup', stop);
      this._stopPanning = undefined;
    };
    document.addEventListener('mousemove', move);
    document.addEventListener('mouseup', stop);
    this._stopPanning = stop;
  }
}
export default Viewport;

function centreOf(root: HTMLElement): { x: number; y: number } {
  const { x, y } = PageGeometry.boxOf(root);
  return { x: x + root.clientWidth / 2, y: y + root.clientHeight / 2 };
}

function scale({ x, y, width, height }: Region, horizontal: number, vertical: number): Region {
  return {
    x: x * horizontal,
    y: y * vertical,
    width: width * horizontal,
    height: height * vertical,
  };
}
