/*
 * Holds one picture and runs every edit of it along one path. An edit checks that a picture is
 * loaded, turns its arguments into a history entry and gives that to _edit, which drops the
 * preview, draws the entry and records it. A new source resets the editor and arrives later in
 * _onImageLoad. Loading and rendering can end in either order, and _onAfterIsReady runs once both
 * are done. Helpers do the rest: Viewport zooms and pans, CropFrame handles the crop area,
 * ImageExport gives out the result.
 */
import type { ImageEditorMode, ImageFormat } from '../library.ts';
import '../library.ts';
import Log from '../../../../base/Log.ts';
import { Timers } from '../../../../base/util/Timers.ts';
import MessageToast from '../../../../m/MessageToast.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import { Icon } from '../../../../ui/core/Icon.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import type { Context } from '../../../../ui/model/Context.ts';
import getText from '../util/getText.ts';
import { CropCustomShapeHistoryItem } from './CropCustomShapeHistoryItem.ts';
import { CropEllipseHistoryItem } from './CropEllipseHistoryItem.ts';
import { CropRectangleHistoryItem } from './CropRectangleHistoryItem.ts';
import editorMetadata from './editorMetadata.ts';
import { FilterHistoryItem } from './FilterHistoryItem.ts';
import { FlipHistoryItem } from './FlipHistoryItem.ts';
import type { HistoryItem } from './HistoryItem.ts';
import { EditHistory } from './history/EditHistory.ts';
import ImageEditorRenderer from './ImageEditorRenderer.ts';
import canvasSize, { type Size } from './picture/canvasSize.ts';
import filters, { type FilterType } from './picture/filters.ts';
import { ImageExport } from './picture/ImageExport.ts';
import { Picture, type Region } from './picture/Picture.ts';
import { ResizeHistoryItem } from './ResizeHistoryItem.ts';
import { RotateHistoryItem } from './RotateHistoryItem.ts';
import { CustomShape } from './source/CustomShape.ts';
import { Source } from './source/Source.ts';
import { CropFrame } from './viewport/CropFrame.ts';
import { Viewport } from './viewport/Viewport.ts';
import zoomLevels from './viewport/zoomLevels.ts';

const { LIMITS } = canvasSize;
/**
 * The masks refer to their images by xlink:href, which has to be set with its namespace.
 */
const XLINK = 'http://www.w3.org/1999/xlink';
const CLASS = 'kawSuiteUiCommonsImageEditor';

/** How long the user can read that a picture would have been too large. */
const WARNING_TIME = 6000;
const DEFAULT_ZOOM_MILESTONE = 100;

/**
 * Edits one picture: its size, its sides, what is seen of it, and its colours. Each edit can first be
 * tried as a preview, of which there is one at a time; those that are committed can be undone.
 */
export class ImageEditor extends Control {
  static readonly LIMITS = LIMITS;
  static readonly ZOOM_MILESTONES = zoomLevels.MILESTONES;

  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.ImageEditor', {
      metadata: editorMetadata,
      renderer: ImageEditorRenderer,
    });
  }

  /**
   * These fields are declared without being initialised, because init fills them while the base
   * constructor is still running. Ordinary fields would be set to undefined after that.
   */
  declare _picture: Picture;
  declare _source: Source;
  declare _shape: CustomShape;
  declare _viewport: Viewport;
  declare _cropFrame: CropFrame;
  declare _history: EditHistory;
  declare _export: ImageExport;
  declare _timers: Timers;
  /** To which the picture belongs, if the source is bound. */
  declare _record: Context | null | undefined;
  /**
   * True only after a source has been drawn with a width above zero; _reset takes it back.
   */
  declare _bImageLoaded: boolean;
  /** In percent; at 100 a pixel of the picture is one of the page. */
  declare _fZoom: number;
  /** In pixels of the committed picture. */
  declare _oCropArea: Region | undefined;

  constructor(...args: Arguments<ImageEditor>) {
    super(...args);
  }

  /**
   * The callbacks look up their helpers when they run, so the source can be made before the
   * history that it redraws.
   */
  override init(): void {
    this._picture = new Picture();
    this._source = new Source({
      onload: () => this._onImageLoad(),
      onerror: () => this.fireError(),
      onorientation: () => this._history.redraw(),
    });
    this._shape = new CustomShape({
      onload: () => this._onCustomShapeLoad(),
      onerror: () => this.fireCustomShapeError(),
    });
    this._viewport = new Viewport(this);
    this._cropFrame = new CropFrame(this);
    this._history = new EditHistory(this);
    this._export = new ImageExport(this);
    this._timers = new Timers();
    this._bImageLoaded = false;
    this._fZoom = DEFAULT_ZOOM_MILESTONE;
  }

  /**
   * A timer still running would otherwise fire an event on a destroyed editor.
   */
  override exit(): void {
    this._timers.stopAll();
    this._source.clear();
    this._shape.clear();
    this._cropFrame.removeInteractions();
    this._viewport.destroy();
  }

  /**
   * The interactions belong to elements that the rendering may replace. They are removed here and
   * added again in onAfterRendering.
   */
  override onBeforeRendering(): void {
    this._cropFrame.removeInteractions();
    this._viewport.removeInteractions();
  }

  override onAfterRendering(): void {
    this._oCanvas.id = this.getId('image');
    // The canvas belongs to the picture and outlives each rendering, so it is moved into the new
    // container with what is drawn on it.
    this._viewport.container!.prepend(this._oCanvas);
    this._viewport.addInteractions();
    this._cropFrame.addInteractions();
    this._showSilhouettes();
    // If the picture is still on its way, _onImageLoad does this step later.
    if (this._isReady()) {
      this._onAfterIsReady();
    }
  }

  override onmousedown(event: ControlEvent): void {
    this._viewport.startPanning(event);
  }

  // source

  /** Starts with an empty history. "loaded" or "error" tells what has come of it. */
  setSrc(src: string | Blob | null | undefined): this {
    // The context for the model of the binding's first part; without a binding there is no such
    // part.
    const record = this.getBindingContext(this.getBindingInfo('src')?.parts?.[0]?.model);
    const isRefreshed = this.isPropertyBeingUpdated('src') && record === this._record;
    // A model update with the same source and the same record keeps the edits. The same source for
    // another record starts afresh, and so does a direct call of setSrc.
    if (isRefreshed && this.getLoaded() && src === this.getSrc()) {
      // the user goes on with the picture, whatever else has changed in the model
      return this;
    }
    this._record = record;
    // Stored without a new rendering, since the canvas is drawn directly.
    this.setProperty('src', src, true);
    this._reset();
    const isUsable = (typeof src === 'string' && src !== '') || src instanceof Blob;

    if (!isUsable) {
      // An empty source is no error: "loaded" is fired although getLoaded still answers false.
      this.fireLoaded();
    } else if (this._oCanvas.getContext('2d')) {
      this._source.load(src, this.getUseExifOrientation());
    } else {
      Log.error('Images can be edited only where the document can draw.', '', String(this));
      // Fired through a named timer, which _reset stops, so an error still waiting is dropped when
      // another source is set.
      this._timers.restart('error', () => this.fireError());
    }
    return this;
  }

  setCustomShapeSrc(src: string | Blob | null | undefined): this {
    this.setProperty('customShapeSrc', src, true);
    this._shape.clear();
    // Taken away at once, since the old shape no longer applies; _onCustomShapeLoad adds it again.
    this.getDomRef()?.classList.remove(`${CLASS}ModeCropCustomShapeLoaded`);

    if (src) {
      this._shape.load(src);
    } else {
      this._showSilhouettes();
      this.fireCustomShapeLoaded();
    }
    return this;
  }

  getLoaded(): boolean {
    return this._bImageLoaded;
  }

  getCustomShapeLoaded(): boolean {
    return this._shape.isLoaded;
  }

  getFileName(): string {
    return this._source.fileName;
  }

  /** The size without a preview. */
  getWidth(): number {
    return this._picture.saved.width;
  }

  getHeight(): number {
    return this._picture.saved.height;
  }

  /**
   * The canvas shows the preview too, so this differs from getWidth while a new size is being
   * tried.
   */
  getPreviewWidth(): number {
    return this._oCanvas.width;
  }

  getPreviewHeight(): number {
    return this._oCanvas.height;
  }

  // edits; each replaces the preview, and becomes one itself if asked

  setSize(width: number, height: number, preview?: boolean): this {
    this._checkLoaded('setSize');
    // Takes both sides as given: a kept ratio matters only in setWidth and setHeight.
    return this._resize({ width: clampWidth(width), height: clampHeight(height) }, preview);
  }

  setWidth(wanted: number, preview?: boolean): this {
    this._checkLoaded('setWidth');
    // The other side is taken from what is shown, preview included.
    const [width, shownHeight] = [clampWidth(wanted), this.getPreviewHeight()];
    // With a kept ratio, a picture shown at 400 by 200 and set to a width of 100 gets a height of
    // 100 * 200 / 400 = 50. One of 1000 by 2 would get 0.2, which rounds to 0 and is raised to 1.
    const height = this.getKeepResizeAspectRatio()
      ? Math.max(Math.round((width * shownHeight) / this.getPreviewWidth()), 1)
      : shownHeight;
    return this._resize({ width, height }, preview);
  }

  setHeight(wanted: number, preview?: boolean): this {
    this._checkLoaded('setHeight');
    const [height, shownWidth] = [clampHeight(wanted), this.getPreviewWidth()];
    const width = this.getKeepResizeAspectRatio()
      ? Math.max(Math.round((height * shownWidth) / this.getPreviewHeight()), 1)
      : shownWidth;
    return this._resize({ width, height }, preview);
  }

  _resize(wanted: Size, preview?: boolean): this {
    // The old size is the committed one, because the preview is gone by the time the entry is
    // drawn.
    return this._edit(
      new ResizeHistoryItem({ ...this._limitCanvasSize(wanted), ...this._getOldSize() }),
      preview,
    );
  }

  /** Clockwise. */
  rotate(degrees: number, preview?: boolean): this {
    this._checkLoaded('rotate');
    return this._edit(new RotateHistoryItem({ degrees }), preview);
  }

  flip(vertical: boolean, horizontal: boolean, preview?: boolean): this {
    this._checkLoaded('flip');
    return this._edit(new FlipHistoryItem({ vertical, horizontal }), preview);
  }

  /** Filters take percents, as the CSS functions of their names do. */
  brightness(value: number, preview?: boolean): this {
    return this._filter('brightness', value, preview);
  }

  contrast(value: number, preview?: boolean): this {
    return this._filter('contrast', value, preview);
  }

  grayscale(value: number, preview?: boolean): this {
    return this._filter('grayscale', value, preview);
  }

  invert(value: number, preview?: boolean): this {
    return this._filter('invert', value, preview);
  }

  saturate(value: number, preview?: boolean): this {
    return this._filter('saturate', value, preview);
  }

  sepia(value: number, preview?: boolean): this {
    return this._filter('sepia', value, preview);
  }

  _filter(type: FilterType, value: number, preview?: boolean): this {
    // The name of the filter also serves as the name of the operation in the error.
    this._checkLoaded(type);
    return this._edit(new FilterHistoryItem({ type, value, unit: filters.UNIT }), preview);
  }

  rectangleCrop(x: number, y: number, width: number, height: number, preview?: boolean): void {
    this._checkLoaded('rectangleCrop');
    // The area is rounded but not cut to the picture here.
    const values = { ...toPixels({ x, y, width, height }), ...this._getOldSize() };
    this._edit(new CropRectangleHistoryItem(values), preview);
  }

  /** By centre and radii. */
  ellipseCrop(x: number, y: number, rx: number, ry: number, preview?: boolean): void {
    this._checkLoaded('ellipseCrop');
    // Diameters and radii are rounded separately: an rx of 20.3 gives a radius of 20 but a width
    // of 41, from 40.6.
    const values = {
      ...toPixels({ x, y, width: 2 * rx, height: 2 * ry }),
      rx: Math.round(rx),
      ry: Math.round(ry),
      ...this._getOldSize(),
    };
    this._edit(new CropEllipseHistoryItem(values), preview);
  }

  customShapeCrop(x: number, y: number, width: number, height: number, preview?: boolean): void {
    this._checkLoaded('customShapeCrop');
    this._checkShapeLoaded('customShapeCrop');
    const values = { ...toPixels({ x, y, width, height }), ...this._getOldSize() };
    this._edit(new CropCustomShapeHistoryItem(values), preview);
  }

  /** Crops to what the user has chosen on the screen. */
  applyVisibleCrop(preview?: boolean): void {
    // Stricter than the other crops: the area is taken from the screen, so the editor must be
    // rendered as well.
    if (!this._isReady()) {
      throw new Error('applyVisibleCrop: the image is not loaded and rendered yet.');
    }
    const mode: ImageEditorMode = this.getMode();
    if (!mode.startsWith('Crop')) {
      Log.warning('No cropping mode is selected, applyVisibleCrop does nothing');
      return;
    }
    if (mode === 'CropCustomShape') {
      this._checkShapeLoaded('applyVisibleCrop CropCustomShape');
    }
    // The crop area counts in pixels of the committed picture, so a preview has to go before the
    // area is read. _edit would drop it too late for that.
    this._cancelPreview();
    const { x, y, width, height } = this._cropFrame.getVisibleArea();

    if (mode === 'CropRectangle') {
      this.rectangleCrop(x, y, width, height, preview);
    } else if (mode === 'CropEllipse') {
      // An area at 10, 20 of 100 by 60 becomes the centre 60, 50 with the radii 50 and 30.
      this.ellipseCrop(x + width / 2, y + height / 2, width / 2, height / 2, preview);
    } else {
      this.customShapeCrop(x, y, width, height, preview);
    }
  }

  _edit(entry: HistoryItem, preview = false): this {
    // The old preview goes first, so that the new entry is drawn on the committed picture and two
    // previews never add up. The entry is then recorded as a preview or as a committed edit,
    // depending on the flag.
    this._cancelPreview();
    this._history.draw(entry);
    this._history.add(entry, preview);
    return this;
  }

  // history

  /** The committed edits, from the newest. */
  get _aHistory(): HistoryItem[] {
    return this._history.entries;
  }

  /** The newest of them that is applied. */
  get _iHistoryIndex(): number {
    return this._history.index;
  }

  get _oPreview(): HistoryItem | undefined {
    return this._history.preview;
  }

  applyPreview(): this {
    this._history.applyPreview();
    return this;
  }

  cancelPreview(): this {
    this._cancelPreview();
    return this;
  }

  _cancelPreview(): void {
    this._history.cancelPreview();
  }

  _jumpToHistory(index: number): void {
    this._history.jumpTo(index);
  }

  // crop area and zoom

  /** In the middle of the picture. What is no number changes nothing. */
  setCropAreaByRatio(width: number, height: number): this {
    this._checkLoaded('setCropAreaByRatio');
    if (typeof width === 'number' && typeof height === 'number') {
      this._cropFrame.setByRatio(width, height);
    }
    return this;
  }

  getCropArea(): Region | undefined {
    // The object itself, not a copy. It is undefined after a reset, until a crop area has been
    // set.
    return this._oCropArea;
  }

  setKeepCropAspectRatio(isKept: boolean): this {
    this.setProperty('keepCropAspectRatio', isKept, true);
    // No rendering follows, so the frame has to be told. The getter gives the value as the
    // property has stored it.
    this._cropFrame.keepRatio(this.getKeepCropAspectRatio());
    return this;
  }

  setKeepResizeAspectRatio(isKept: boolean): this {
    this.setProperty('keepResizeAspectRatio', isKept, true);
    this._viewport.keepRatio(this.getKeepResizeAspectRatio());
    return this;
  }

  setScaleCropArea(isScaled: boolean): this {
    return this.setProperty('scaleCropArea', isScaled, true);
  }

  /** The bounds of the crop area, in pixels of the picture; with the flag, as its locked ratio allows. */
  _getMinCropAreaWidth(keepsRatio = false): number {
    return this._cropFrame.boundsOf(keepsRatio).least.width;
  }

  _getMaxCropAreaWidth(keepsRatio = false): number {
    return this._cropFrame.boundsOf(keepsRatio).most.width;
  }

  _getMinCropAreaHeight(keepsRatio = false): number {
    return this._cropFrame.boundsOf(keepsRatio).least.height;
  }

  _getMaxCropAreaHeight(keepsRatio = false): number {
    return this._cropFrame.boundsOf(keepsRatio).most.height;
  }

  getZoomLevel(): number {
    return this._fZoom;
  }

  /** In percent, about the middle of what is seen. */
  zoom(level: number): this {
    this._viewport.setZoom(level);
    return this;
  }

  zoomIn(): this {
    return this.zoom(zoomLevels.above(this._fZoom));
  }

  zoomOut(): this {
    return this.zoom(zoomLevels.below(this._fZoom));
  }

  _zoomToFit(): void {
    this._viewport.zoomToFit();
  }

  // export

  /** Without any edit, the source's own file, whatever the format. */
  getImageAsBlob(format?: ImageFormat, quality?: number): Promise<Blob> {
    // Without a picture this throws at once; it does not give a rejected promise.
    this._checkLoaded('getImageAsBlob');
    return this._export.toBlob(format, quality);
  }

  openSaveDialog(fileName?: string, format?: ImageFormat, quality?: number): void {
    this._checkLoaded('openSaveDialog');
    this._export.save(fileName, format, quality);
  }

  // internals

  get _oCanvas(): HTMLCanvasElement {
    return this._picture.canvas;
  }

  _isReady(): boolean {
    // Loading alone is not enough: before the first rendering there is no element to measure or
    // change.
    return this._bImageLoaded && !!this.getDomRef();
  }

  _getCropAreaDragIcon(): Icon {
    let icon = this.getAggregation('_dragIcon');
    if (!icon) {
      icon = new Icon({ src: 'kaw-icon://move', useIconTooltip: false });
      // Made at the first call and then kept. As an aggregation it is destroyed with the editor,
      // and the flag prevents a new rendering.
      this.setAggregation('_dragIcon', icon, true);
    }
    return icon;
  }

  /**
   * Forgets what belongs to the old picture. The custom shape and the zoom level are left as they
   * are.
   */
  _reset(): void {
    this.getDomRef()?.classList.add(`${CLASS}Empty`);
    this._timers.stop('error');
    this._source.clear();
    this._bImageLoaded = false;
    this._oCropArea = undefined;
    this._picture.clear();
    this._history.clear();
  }

  _onImageLoad(): void {
    // Has to come first: getWidth reads the size of the saved picture, which _reset has cleared.
    this._history.drawSource();
    this._bImageLoaded = this.getWidth() > 0;
    if (!this._bImageLoaded) {
      this.fireError();
      return;
    }
    this._viewport.refresh();
    // The silhouettes are drawn from the canvas as well as the shape, so a shape that was there
    // first needs them anew for this picture.
    if (this._shape.isLoaded) {
      this._drawSilhouettes();
    }
    if (this._isReady()) {
      this._onAfterIsReady();
    }
    // Comes last, so a listener can already edit the picture.
    this.fireLoaded();
  }

  /** Runs after each rendering of a loaded image, and when the image comes after the rendering. */
  _onAfterIsReady(): void {
    this.getDomRef()!.classList.remove(`${CLASS}Empty`);
    this._viewport.refresh();
    // A crop area chosen earlier survives a new rendering. A new picture has none yet and starts
    // with one of its own ratio.
    if (this._oCropArea) {
      this._cropFrame.refresh();
    } else {
      this.setCropAreaByRatio(this.getWidth(), this.getHeight());
    }
  }

  _onCustomShapeLoad(): void {
    this.getDomRef()?.classList.add(`${CLASS}ModeCropCustomShapeLoaded`);
    this._drawSilhouettes();
    // only now the crop area is seen
    this._cropFrame.refresh();
    this.fireCustomShapeLoaded();
  }

  /**
   * Called when the shape loads, and when a picture loads after the shape, as either can come
   * first.
   */
  _drawSilhouettes(): void {
    this._shape.drawSilhouettes(this._oCanvas);
    this._showSilhouettes();
  }

  _showSilhouettes(): void {
    const { black, white } = this._shape.silhouettes;
    // Before the first rendering there are no masks and nothing happens; onAfterRendering calls
    // this again.
    this.getDomRef('overlayMaskCustomBlack')?.setAttributeNS(XLINK, 'xlink:href', black);
    this.getDomRef('overlayMaskCustomWhite')?.setAttributeNS(XLINK, 'xlink:href', white);
  }

  /** Tells everybody when a size is too large for the device. */
  _limitCanvasSize(wanted: Size, isSilent = false): Size {
    const size = canvasSize.limit(wanted);
    if (size.width !== wanted.width && !isSilent) {
      // The order matters, as the text gets its placeholders from this list: first the size that
      // is used, then the one that was wanted.
      const sizes = [size.width, size.height, wanted.width, wanted.height];
      const [width, height, originalWidth, originalHeight] = sizes;
      this.fireSizeChanged({ width, height, originalWidth, originalHeight });
      MessageToast.show(getText('IMGEDITOR_SCALE_WARNING', sizes.map(String)), {
        duration: WARNING_TIME,
      });
    }
    return size;
  }

  _getOldSize(): { oldWidth: number; oldHeight: number } {
    // Read from the saved picture, so a preview on the canvas makes no difference.
    return { oldWidth: this.getWidth(), oldHeight: this.getHeight() };
  }

  _checkLoaded(operation: string): void {
    // The edits call this first, so a refused one leaves the preview and the history untouched.
    if (!this._bImageLoaded) {
      throw new Error(`${operation}: no image is loaded.`);
    }
  }

  _checkShapeLoaded(operation: string): void {
    if (!this._shape.isLoaded) {
      throw new Error(`${operation}: no custom shape is loaded.`);
    }
  }
}

function clampWidth(width: number): number {
  // Kept within the limits first and then rounded: 120.6 becomes 121 if the limits allow it, and a
  // width below the least becomes WIDTH_MIN.
  return Math.round(Math.min(Math.max(width, LIMITS.WIDTH_MIN), LIMITS.WIDTH_MAX));
}

function clampHeight(height: number): number {
  return Math.round(Math.min(Math.max(height, LIMITS.HEIGHT_MIN), LIMITS.HEIGHT_MAX));
}

/** At least one. */
function toPixels({ x, y, width, height }: Region): Region {
  // The position may stay negative; just the sides have a least value. For x 10.4, y 5.5, width
  // 0.3 and height 20, the result is 10, 6, 1 and 20.
  return {
    x: Math.round(x),
    y: Math.round(y),
    width: Math.max(Math.round(width), 1),
    height: Math.max(Math.round(height), 1),
  };
}

export default ImageEditor;
