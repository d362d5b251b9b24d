/** Sets the crop area, by a ratio or a size, and cuts the picture. */
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import viewData, { type CropType, type SizeEntry } from './viewData.ts';

const { RATIOS, IMAGE_SIZE } = viewData;

/** The entries of the ratios that a new crop area has. */
const DEFAULT_RATIOS: Record<CropType, number> = {
  Rectangle: IMAGE_SIZE,
  Ellipse: viewData.CIRCLE,
  CustomShape: viewData.SHAPE,
};

export class CropTool {
  readonly _container: ImageEditorContainer;

  constructor(container: ImageEditorContainer) {
    this._container = container;
  }

  /**
   * Read from the view model at each access, so it changes at the moment setType writes the key.
   */
  get _type(): CropType {
    return this._container._model.getProperty('/crop/selectedTypeKey');
  }

  /**
   * The order matters: setRatioByType gets the key as an argument because _type still gives the
   * old one there, while _selectRatio and showArea read _type and so must come after the model has
   * the new key.
   */
  setType(key: CropType): void {
    const { _model: model } = this._container;
    const types: { key: CropType }[] = model.getProperty('/crop/types');
    this.setRatioByType(key);
    model.setProperty('/crop/selectedTypeKey', key);
    model.setProperty('/crop/selectedType', types.find((type) => type.key === key) ?? null);
    this._selectRatio();
    this.showArea();
    this._container._resetValueStates();
  }

  /** A custom shape has its ratio once it is loaded. */
  setRatioByType(key: CropType): void {
    const editor = this._container._editor;
    if (!editor.getLoaded()) {
      return;
    }
    if (key === 'Rectangle') {
      // This is the entry that _selectRatio marks for a new rectangle, so the area and the marked
      // entry agree.
      const { width, height } = this._container._model.getProperty(
        `${RATIOS.Rectangle}/${IMAGE_SIZE}`,
      );
      this._setRatio(width, height);
    } else if (key === 'Ellipse') {
      this._setRatio(1, 1);
    } else if (editor.getCustomShapeLoaded()) {
      this.setShapeRatio();
    }
  }

  reset(): void {
    this.setType(this._type);
  }

  /** Afterwards the crop area is hidden until it is asked for again. */
  apply(): void {
    const { _model: model } = this._container;
    const editor = this._container._editor;
    // The name of the editor method comes from the entry of the selected type. If setType found no
    // entry for its key, the type is null and nothing is cut.
    const operation: 'applyVisibleCrop' | undefined = model.getProperty('/crop/selectedType/apply');
    if (operation && this._isShown()) {
      editor[operation]();
    }
    // The size is refreshed after the cut and before setRatioByType, which reads the image size
    // entry for a rectangle. The select call then has no index and so clears the mark in the list.
    this._container._refreshImageSize();
    this.setRatioByType(this._type);
    this._container._panel.lists.select(RATIOS[this._type]);
    editor.setMode('Default');
  }

  /** An entry that the user has chosen. */
  choose({ width, height, relative, unlockRatio, isOfShape }: SizeEntry): void {
    const editor = this._container._editor;
    this.showArea();
    // Relative entries hold a proportion and the others pixels: 16 and 9 with relative give an
    // area of ratio 16:9, while 200 and 100 without it give one of 200 by 100. An entry with
    // neither size nor shape only changes whether the ratio is kept.
    if (isOfShape) {
      this.setShapeRatio();
    } else if (width && height && relative) {
      this._setRatio(width, height);
    } else if (width && height) {
      this.setSize(width, height);
    }
    editor.setKeepCropAspectRatio(!unlockRatio);
  }

  /** In pixels, about the middle of the picture. */
  setSize(width: number, height: number): void {
    this.showArea();
    this._container._editor._cropFrame.setSize({ width, height });
    this.showSize();
  }

  setShapeRatio(): void {
    // A natural side of 0 counts as 1, so the ratio never contains a zero: 0 by 0 becomes 1:1.
    const { naturalWidth, naturalHeight } = this._container._editor._shape.image;
    this._setRatio(naturalWidth || 1, naturalHeight || 1);
  }

  /** The editor tells when the shape is loaded. */
  setShape(file: Blob): void {
    this._container._resetValueStates();
    this.showArea();
    this._container._editor.setCustomShapeSrc(file);
  }

  onShapeLoaded(): void {
    // Loading ends later than setShape, and the user may have changed tool or type by then. In
    // that case nothing happens here, and setRatioByType takes the shape's ratio when the type is
    // chosen again.
    if (this._container.getMode() === 'Crop' && this._type === 'CustomShape') {
      this.setShapeRatio();
    }
  }

  setScaled(isScaled: boolean): void {
    this._container._model.setProperty('/crop/scaleCropArea', isScaled);
    this._container.getImageEditor()?.setScaleCropArea(isScaled);
  }

  showArea(): void {
    this._container._editor.setMode(`Crop${this._type}`);
  }

  /**
   * Copies the area into the fields' model values as whole pixels: a width of 99.6 shows as 100,
   * and no area shows as 0 by 0.
   */
  showSize(): void {
    const area = this._container._editor.getCropArea();
    this._container._model.setProperty('/crop/width', Math.round(area?.width ?? 0));
    this._container._model.setProperty('/crop/height', Math.round(area?.height ?? 0));
  }

  _isShown(): boolean {
    // The mode must match the selected type, for instance CropEllipse for Ellipse, and a custom
    // shape must be loaded too; otherwise apply cuts nothing.
    const editor = this._container._editor;
    const hasShape = this._type !== 'CustomShape' || editor.getCustomShapeLoaded();
    return editor.getMode() === `Crop${this._type}` && hasShape;
  }

  _setRatio(width: number, height: number): void {
    this._container._editor.setCropAreaByRatio(width, height);
    this.showSize();
  }

  /** A new area has its usual ratio, and may be free of it. */
  _selectRatio(): void {
    const isKept = this._container._editor.getKeepCropAspectRatio();
    const entry = isKept ? DEFAULT_RATIOS[this._type] : viewData.FREE;
    this._container._panel.lists.select(RATIOS[this._type], entry);
  }
}
export default CropTool;
