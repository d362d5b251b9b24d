import BarShapeRendererInfo from '../renderer/BarShapeRendererInfo.ts';
import CategoryAxisLabelRendererInfo from '../renderer/CategoryAxisLabelRendererInfo.ts';
import DataLabelRendererInfo from '../renderer/DataLabelRendererInfo.ts';
import LineDataPointRendererInfo from '../renderer/LineDataPointRendererInfo.ts';
import LineRendererInfo from '../renderer/LineRendererInfo.ts';
import PieDataPointRendererInfo from '../renderer/PieDataPointRendererInfo.ts';
import type { RendererInfoBase } from '../renderer/RendererInfoBase.ts';
import StackDecoratorInfo from '../renderer/StackDecoratorInfo.ts';

interface Renderer {
  id: string;
  infoClass: new (id: string, vizPath: string) => RendererInfoBase;
  /** Where the chart takes the renderer. */
  vizPath: string;
  useStackContext?: boolean;
}

/** What a field of the property editor is in a chart: a property, a parameter of a renderer, or both. */
export interface PropConfigEntry {
  vizPath?: string;
  renderer?: Renderer & { paraName: string };
}

/** By field. */
export type PropConfig = Record<string, PropConfigEntry>;

const markers = 'plotArea.markerRenderer';

/** The renderers of a chart whose parameters can be edited. */
const renderers = {
  dataLabel: {
    id: 'plotArea.dataLabel.renderer',
    infoClass: DataLabelRendererInfo,
    vizPath: 'plotArea.dataLabel.renderer',
  },
  barShape: {
    id: `${markers}.barShapeRenderer`,
    infoClass: BarShapeRendererInfo,
    vizPath: markers,
  },
  stackDecorator: {
    id: 'plotArea.stackDecorator.stackDecorator',
    infoClass: StackDecoratorInfo,
    vizPath: 'plotArea.stackDecorator',
    useStackContext: true,
  },
  pieSlice: {
    id: 'plotArea.sliceRenderer.pieSliceRenderer',
    infoClass: PieDataPointRendererInfo,
    vizPath: 'plotArea.sliceRenderer',
  },
  lineMarker: {
    id: `${markers}.lineMarkerRenderer`,
    infoClass: LineDataPointRendererInfo,
    vizPath: markers,
  },
  categoryLabel: {
    id: 'categoryAxis.labelRenderer.categoryAxisLabelRenderer',
    infoClass: CategoryAxisLabelRendererInfo,
    vizPath: 'categoryAxis.labelRenderer',
  },
  line: {
    id: 'plotArea.lineRenderer',
    infoClass: LineRendererInfo,
    vizPath: 'plotArea.lineRenderer',
  },
} satisfies Record<string, Renderer>;

/** The fields of a font, and the names that charts have for them. */
const FONT_FIELDS = {
  fontFamily: 'fontFamily',
  fontSize: 'fontSize',
  fontWeight: 'fontWeight',
  fontColor: 'color',
  fontStyle: 'fontStyle',
};

interface FontOptions {
  /** What the fields begin with. */
  before?: string;
  /** Which takes the font too. */
  renderer?: Renderer;
}

/** Describes the fields of the property editor. */
const propFields = {
  renderers,

  /** A font whose properties lie under the path. */
  font(path: string, { before = '', renderer }: FontOptions = {}): PropConfig {
    return Object.fromEntries(
      Object.entries(FONT_FIELDS).map(([field, name]) => [
        before + field,
        { vizPath: `${path}.${name}`, ...(renderer && propFields.parameter(renderer, field)) },
      ]),
    );
  },

  /** A field that only a renderer knows. */
  parameter: (renderer: Renderer, paraName: string): PropConfigEntry => ({
    renderer: { ...renderer, paraName },
  }),

  /** The same for fields that the renderer knows by their own names. */
  parameters: (renderer: Renderer, names: readonly string[]): PropConfig =>
    Object.fromEntries(names.map((name) => [name, propFields.parameter(renderer, name)])),
};

export default propFields;
