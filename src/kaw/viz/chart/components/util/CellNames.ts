import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type { TextStyle } from './StyleUtils.ts';

/** The settings "dimensionLabel". A renderer may build on the default one, or answer nothing. */
export interface NameSettings<Request> {
  visible?: boolean;
  style?: TextStyle;
  renderer?:
    | ((request: Request, exposed: NameRenderer<Request>) => SVGTextElement | null | undefined)
    | null;
  destroy?(): void;
}

export interface NameRenderer<Request> {
  renderer(request: Request): SVGTextElement | null;
}

/** What the settings of the data labels say about the colour of texts on cells. */
export interface ValueLook {
  dataLabelVisible?: boolean;
  dataLabelColor?: unknown;
  colorRange?: string | null;
}

/** What heat maps and tree maps share in writing the names of their cells. */
const CellNames = {
  /** A name without a colour of its own has that of the value beneath it. */
  colorOf({ color }: TextStyle, fill: string | null | undefined, look: ValueLook): string {
    const { dataLabelVisible, dataLabelColor, colorRange } = look;
    const ofValues = dataLabelVisible && colorRange !== 'outside' ? dataLabelColor : undefined;
    const given = color || ofValues;

    return typeof given === 'string' && given
      ? (ColorUtils.safePaint(NameColorUtils.convertColor(given)) ?? 'none')
      : ColorUtils.getDataLabelColor(NameColorUtils.convertColor(fill));
  },

  /** Whether a rule's value for a label shows it; undefined where the rule says nothing. */
  showsBy(rule: boolean | { visible?: boolean } | null | undefined): boolean | undefined {
    return typeof rule === 'object' ? rule?.visible : rule;
  },
};

export default CellNames;
