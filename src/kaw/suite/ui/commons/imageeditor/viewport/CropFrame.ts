/**
 * The crop area on the screen: the rectangle that the user moves and resizes, and the shade over what
 * will be cut off. The area itself is in pixels of the committed picture.
 */
import jQuery from '../../../../../ui/dom/interactions.ts';
import Rem from '../../../../../ui/dom/Rem.ts';
import type { ImageEditor } from '../ImageEditor.ts';
import canvasSize, { type Size } from '../picture/canvasSize.ts';
import type { Region } from '../picture/Picture.ts';
import cropLimits, { type CropBounds } from './cropLimits.ts';
import darkness from './darkness.ts';
import resizeHandles from './resizeHandles.ts';

const { CROP_AREA_MIN } = canvasSize.LIMITS;
const RECTANGLE = 'kawSuiteUiCommonsImageEditorCropInnerRectangle';
const HANDLE = '.kawSuiteUiCommonsImageEditorHandlerContainer';
const DRAG_HANDLE = '.kawSuiteUiCommonsImageEditorDragHandlerContainer';

/** How much of the picture an area covers that is set by its ratio. */
const SHARE = 0.8;

/** The names for rectangles whose shorter side, in rem, is below the number. */
const LOOKS = [
  ['ExtraSmall', 1.25],
  ['VerySmall', 2],
  ['Small', 3],
] as const;

interface Place {
  left: number;
  top: number;
}

export class CropFrame {
  readonly _editor: ImageEditor;

  constructor(editor: ImageEditor) {
    this._editor = editor;
  }

  get element(): HTMLElement | null {
    return this._editor.getDomRef()?.querySelector<HTMLElement>(`.${RECTANGLE}`) ?? null;
  }

  // interactions

  addInteractions(): void {
    const { element } = this;
    const follow = (_event: unknown, { position }: { position: Place }) => this._follow(position);
    const stop = () => this._onGestureEnd();
    const area = jQuery(element!);

    area.resizable({
      containment: 'parent',
      aspectRatio: this._editor.getKeepCropAspectRatio(),
      minWidth: CROP_AREA_MIN,
      minHeight: CROP_AREA_MIN,
      handles: resizeHandles.find(element!),
      resize: follow,
      stop,
    } as JQueryUI.ResizableOptions);
    area.draggable({ containment: 'parent', handle: DRAG_HANDLE, drag: follow, stop });
  }

  removeInteractions(): void {
    const element = jQuery(this.element ?? []);
    if (element.resizable('instance')) {
      element.resizable('destroy');
      element.draggable('destroy');
    }
  }

  keepRatio(isKept: boolean): void {
    const element = jQuery(this.element ?? []);
    if (element.resizable('instance')) {
      element.resizable('option', 'aspectRatio', isKept);
    }
  }

  /** Only the shade and the look go with the pointer: all else waits for the end. */
  _follow({ left, top }: Place): void {
    const { offsetWidth: width, offsetHeight: height } = this.element!;
    this._sizeOverlay({ x: left, y: top, width, height }, 'px');
    this.refreshLook();
  }

  _onGestureEnd(): void {
    const editor = this._editor;
    const originalCropArea = editor._oCropArea;
    this.set(this.limit(editor._viewport.regionOf(this.element!), false));
    editor.fireCropAreaChanged({ cropArea: editor._oCropArea, originalCropArea });
  }

  // area

  setByRatio(width: number, height: number): void {
    const { width: canvasWidth, height: canvasHeight } = this._editor._oCanvas;
    const ratio = width / height;
    const isHigh = canvasWidth / canvasHeight >= ratio;
    const [shownWidth, shownHeight] = isHigh
      ? [canvasHeight * SHARE * ratio, canvasHeight * SHARE]
      : [canvasWidth * SHARE, (canvasWidth * SHARE) / ratio];
    const shares = { width: shownWidth / canvasWidth, height: shownHeight / canvasHeight };
    const picture = this._pictureSize();

    this.set({
      x: ((1 - shares.width) / 2) * picture.width,
      y: ((1 - shares.height) / 2) * picture.height,
      width: shares.width * picture.width,
      height: shares.height * picture.height,
    });
  }

  /** Without a place, the area comes into the middle. Before the editor is ready, it is only kept. */
  set(area: Size & Partial<Region>): void {
    const editor = this._editor;
    const picture = this._pictureSize();
    const {
      width,
      height,
      x = (picture.width - width) / 2,
      y = (picture.height - height) / 2,
    } = area;
    editor._oCropArea = { x, y, width, height };
    this.refresh();
  }

  /** In the middle, and no larger than the picture. */
  setSize(size: Size): void {
    const picture = this._pictureSize();
    this.set({
      width: Math.min(size.width, picture.width),
      height: Math.min(size.height, picture.height),
    });
  }

  refresh(): void {
    const { _oCropArea: area } = this._editor;
    const { element } = this;
    const picture = this._pictureSize();
    if (!area || !element || !this._editor._isReady()) {
      return;
    }
    const percent = {
      x: (area.x / picture.width) * 100,
      y: (area.y / picture.height) * 100,
      width: (area.width / picture.width) * 100,
      height: (area.height / picture.height) * 100,
    };
    Object.assign(element.style, {
      left: `${percent.x}%`,
      top: `${percent.y}%`,
      width: `${percent.width}%`,
      height: `${percent.height}%`,
    });
    this._sizeOverlay(percent, '%');
    this.refreshLook();
    this._contrastHandles();
  }

  /** Into the picture, whose size has changed. */
  fit(): void {
    const { _oCropArea: area } = this._editor;
    if (area) {
      this.set(this.limit(area, false));
    }
  }

  /**
   * What the rectangle lies over, in whole pixels of the picture. It is not measured: until the mode has
   * been rendered, the rectangle has no size.
   */
  getVisibleArea(): Region {
    const area = this._editor._oCropArea!;
    const picture = this._pictureSize();
    const [width, height] = [Math.round(area.width), Math.round(area.height)];
    return {
      x: Math.min(Math.round(area.x), picture.width - width),
      y: Math.min(Math.round(area.y), picture.height - height),
      width,
      height,
    };
  }

  limit(area: Region, keepsRatio: boolean): Region {
    return cropLimits.fit(area, this._pictureSize(), this.boundsOf(keepsRatio));
  }

  /** The ratio counts only while the area has to keep it. */
  boundsOf(keepsRatio: boolean): CropBounds {
    const { _oCropArea: area, _fZoom: zoom } = this._editor;
    const side = Math.ceil((CROP_AREA_MIN * 100) / zoom);
    const isLocked = keepsRatio && this._editor.getKeepCropAspectRatio();
    const ratio = isLocked && area ? area.width / area.height : undefined;
    return cropLimits.boundsOf(this._pictureSize(), { width: side, height: side }, ratio);
  }

  /** The area keeps its size on the screen, and its centre. */
  scale(oldZoom: number, zoom: number): void {
    const { _oCropArea: area } = this._editor;
    if (area) {
      const [width, height] = [area.width, area.height].map((side) => (side * oldZoom) / zoom);
      const x = area.x + (area.width - width) / 2;
      const y = area.y + (area.height - height) / 2;
      this.set(this.limit({ x, y, width, height }, true));
    }
  }

  _pictureSize(): Size {
    return { width: this._editor.getWidth(), height: this._editor.getHeight() };
  }

  // look

  /** Small rectangles have no room for all of their handles. */
  refreshLook(): void {
    const { element } = this;
    if (element?.offsetWidth) {
      const side = Math.min(element.offsetWidth, element.offsetHeight) / Rem.toPx(1);
      const look = LOOKS.find(([, limit]) => side < limit)?.[0];
      for (const [name] of LOOKS) {
        element.classList.toggle(`${RECTANGLE}${name}`, name === look);
      }
    }
  }

  _sizeOverlay({ x, y, width, height }: Region, unit: 'px' | '%'): void {
    const rectangle = { x, y, width, height };
    const ellipse = { cx: x + width / 2, cy: y + height / 2, rx: width / 2, ry: height / 2 };
    const values = {
      overlayMaskRect: rectangle,
      overlayMaskEllipse: ellipse,
      overlayMaskCustomBlack: rectangle,
      overlayMaskCustomWhite: rectangle,
    };
    for (const [suffix, attributes] of Object.entries(values)) {
      const element = this._editor.getDomRef(suffix);
      for (const [name, value] of Object.entries(attributes)) {
        element?.setAttribute(name, `${value}${unit}`);
      }
    }
  }

  /** Each handle is light on a dark part of the picture, and dark on a light one. */
  _contrastHandles(): void {
    const { _oCanvas: canvas, _viewport: viewport } = this._editor;
    const context = canvas.getContext('2d');

    for (const handle of this.element!.querySelectorAll<HTMLElement>(HANDLE)) {
      const { x, y, width, height } = viewport.regionOf(handle);
      if (context && width && height) {
        const { data } = context.getImageData(x, y, Math.ceil(width), Math.ceil(height));
        const color = darkness(data) > 0.5 ? 'white' : 'black';
        for (const piece of Array.from(handle.children) as HTMLElement[]) {
          piece.style.backgroundColor = color;
        }
      }
    }
  }
}
export default CropFrame;
