/** What the controls of a container are bound to, as it is before the first image. */
import getText from '../../util/getText.ts';
import filters, { type FilterType } from '../picture/filters.ts';
import icons from './icons.ts';

export type TransformType = 'Resize' | 'Rotate' | 'Flip';
export type CropType = 'Rectangle' | 'Ellipse' | 'CustomShape';

/** An entry of the lists of sizes and ratios. */
export interface SizeEntry {
  /** Absent where the entry stands for no size. */
  width?: number;
  height?: number;
  text: string;
  icon?: string;
  /** A ratio, or factors of the present size. */
  relative?: boolean;
  /** The ratio is that of the user's own shape. */
  isOfShape?: boolean;
  /** The user may change the proportions. */
  unlockRatio?: boolean;
}

export interface FlipEntry {
  text: string;
  icon: string;
  flipVertical: boolean;
  flipHorizontal: boolean;
}

export interface FilterEntry {
  /** The filter's name, which is also that of the editor's operation. */
  type: FilterType;
  text: string;
  value: number;
  defaultValue: number;
  min: number;
  max: number;
  unit: string;
}

/** By default and at most, in percent. */
const FILTER_VALUES: Record<FilterType, [normal: number, most: number]> = {
  sepia: [100, 100],
  grayscale: [100, 100],
  saturate: [200, 500],
  invert: [100, 100],
  brightness: [130, 300],
  contrast: [150, 300],
};

const viewData = {
  /** How many entries of the lists are built in. Those of the application follow. */
  NUM_KEPT_ITEMS: 5,

  /** Where some of the entries stand in their lists. */
  FREE: 0,
  IMAGE_SIZE: 1,
  SHAPE: 1,
  CIRCLE: 2,

  /** The ratios of each crop type. */
  RATIOS: {
    Rectangle: '/crop/ratiosRectangle',
    Ellipse: '/crop/ratiosCircle',
    CustomShape: '/crop/ratiosCustomShape',
  } as Record<CropType, string>,

  create() {
    const free = {
      text: getText('IMGEDITOR_RATIO_FREE'),
      icon: icons.TRANSFORM,
      unlockRatio: true,
    };
    const square = ratio(1, 1, getText('IMGEDITOR_RATIO_SQUARE'));
    const image = (key: string): SizeEntry => ratio(1, 1, getText(key));

    return {
      enabled: false,
      mode: '',
      zoom: 100,
      history: [],
      historyIndex: 0,
      transform: {
        selectedTypeKey: 'Resize',
        width: 0,
        height: 0,
        rotate: 0,
        flipVertical: false,
        flipHorizontal: false,
        resizes: [
          factor(2),
          { ...image('IMGEDITOR_SIZE_CURRENT'), relative: false },
          factor(0.75),
          factor(0.5),
          factor(0.25),
        ],
        flips: [
          flip('IMGEDITOR_FLIP_HORIZONTAL', icons.FLIPHORIZONTAL, false, true),
          flip('IMGEDITOR_FLIP_VERTICAL', icons.FLIPVERTICAL, true, false),
          flip('IMGEDITOR_FLIP_BOTH', icons.TRANSFORM, true, true),
        ],
      },
      crop: {
        types: (['Rectangle', 'Ellipse', 'CustomShape'] as const).map((key) => ({
          key,
          apply: 'applyVisibleCrop',
        })),
        selectedTypeKey: 'Rectangle',
        selectedType: null,
        width: 0,
        height: 0,
        scaleCropArea: false,
        ratiosRectangle: [free, image('IMGEDITOR_RATIO_SOURCE'), square, ratio(4, 3), ratio(16, 9)],
        ratiosCircle: [
          free,
          image('IMGEDITOR_RATIO_SOURCE'),
          ratio(1, 1, getText('IMGEDITOR_RATIO_CIRCLE')),
          ratio(4, 3),
          ratio(3, 4),
        ],
        ratiosCustomShape: [
          free,
          {
            text: getText('IMGEDITOR_RATIO_SHAPE'),
            icon: icons.CROP,
            isOfShape: true,
          },
          square,
        ] as SizeEntry[],
      },
      filter: {
        filters: (Object.keys(FILTER_VALUES) as FilterType[]).map((type): FilterEntry => {
          const [defaultValue, max] = FILTER_VALUES[type];
          const text = getText(`IMGEDITOR_FILTER_${type.toUpperCase()}`);
          return { type, text, value: defaultValue, defaultValue, min: 0, max, unit: filters.UNIT };
        }),
        selectedFilter: null,
      },
    };
  },
};

function ratio(width: number, height: number, text = `${width} : ${height}`): SizeEntry {
  return { width, height, text, relative: true };
}

function factor(value: number): SizeEntry {
  return { ...ratio(value, value, `${value * 100} %`), icon: icons.RELATIVE };
}

function flip(
  key: string,
  icon: string,
  flipVertical: boolean,
  flipHorizontal: boolean,
): FlipEntry {
  return { text: getText(key), icon, flipVertical, flipHorizontal };
}

export default viewData;
