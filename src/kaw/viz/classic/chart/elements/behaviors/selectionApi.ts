/*
 * Translates between the objects an application deals in and the marks drawn in the chart. Reading
 * describes the nodes last selected; writing looks for the matching points and passes them to the
 * interaction with the mode that applies. Marks that stand for a member take their data from
 * memberPoints in both directions. A second way through both functions hands a kept selection from
 * one chart to another without this translation.
 */
import isEmpty from '../../../../../base/util/isEmptyObject.ts';
import Logger from '../../../../framework/common/log/Logger.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import type { Trigger } from '../../../behaviors/contract.ts';
import RuntimeSelectionDataHandler, {
  type SelectionObject,
} from '../../../data/handler/RuntimeSelectionDataHandler.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';
import selectionUtil from '../../../modules/util/selectionUtil.ts';
import type Interaction from './Interaction.ts';
import type { KeptSelection } from './keptPoints.ts';
import memberPoints from './memberPoints.ts';
import type { SelectionMode } from './selectionModes.ts';

/** How a call changes the selection, unless the chart's mode says so. */
interface SelectionOptions {
  clearSelection?: boolean;
  selectionMode?: string;
  /** The list is what another chart has answered for this. */
  resumes?: boolean;
}

const { KEY } = GlobalConstants.TRIGGER;
/**
 * Names count only in lower case. Anything else, "single" included, finds nothing here, and the
 * chart's own mode applies.
 */
const REQUESTED = new Map<unknown, SelectionMode>([
  ['inclusive', 'INCLUSIVE'],
  ['exclusive', 'EXCLUSIVE'],
]);

/** The selection of a chart, read and written by the application. */
function selectionApi(interaction: Interaction) {
  return {
    [KEY.API.GET_SELECTION]: (
      withContexts?: boolean,
      withInfo?: boolean,
      toResume?: boolean,
    ): SelectionObject[] | KeptSelection => {
      if (toResume) {
        return interaction.keptSelection();
      }
      const [data, nodes] = [interaction.data(), interaction._lastSelected];
      const objects = RuntimeSelectionDataHandler.getSelectedObjArray(
        ...([data, nodes, withContexts, withInfo] as const),
      );
      // The objects are matched to the nodes by index, so both must stay in the same order.
      return objects.map((object, index) => ({
        ...object,
        data: memberPoints.read(data, nodes[index]) ?? object.data,
      }));
    },

    /** Answers whether the selection means something in this chart. */
    [KEY.API.SET_SELECTION]: (
      selection: SelectionObject[] | null | undefined,
      options: SelectionOptions | null | undefined,
      trigger: Trigger,
    ): boolean => {
      // Has to come first, as such a list holds kept points and not selection objects.
      if (options?.resumes) {
        interaction.resumeSelection(selection as unknown as KeptSelection);
        return true;
      }
      const own = interaction.selectionMode();
      const mode = requestedMode(options, own) ?? own;

      // An empty selection is a valid request. By selectionModes.change, no targets empty the
      // selection under EXCLUSIVE and SINGLE but leave it as it is under INCLUSIVE.
      if (!selection || isEmpty(selection)) {
        interaction.processTargetsSelection([], trigger, false, mode);
        return true;
      }
      const points = mode === 'NONE' ? [] : pointsOf(interaction, selection);
      // Refused before anything is changed, so the present selection stays.
      if (mode === 'SINGLE' && points.length > 1) {
        Logger.error('Invalid selection in current selectionMode.');
        return false;
      }
      if (points.length > 0) {
        // the only point that is selected stays so
        const single = mode === 'SINGLE' ? 'EXCLUSIVE' : mode;
        // With A selected and asked for again, selectionModes.change would give an empty selection
        // under SINGLE, since nothing is added; under EXCLUSIVE it gives A.
        interaction.processTargetsSelection(points, trigger, false, single);
      }
      return points.length > 0;
    },
  };
}

function requestedMode(
  options: SelectionOptions | null | undefined,
  own: SelectionMode,
): SelectionMode | undefined {
  const { clearSelection, selectionMode } = TypeUtils.isPlainObject(options) ? options : {};

  // The flag counts only where no selectionMode is given, and it can't open a chart whose mode is
  // NONE. An explicit "inclusive" or "exclusive" can.
  if (selectionMode === undefined && typeof clearSelection === 'boolean' && own !== 'NONE') {
    return clearSelection ? 'EXCLUSIVE' : 'INCLUSIVE';
  }
  return REQUESTED.get(selectionMode);
}

/** A selection that can't be read means none. */
function pointsOf(interaction: Interaction, selection: SelectionObject[]): Element[] {
  const adapter = interaction.data();

  try {
    const conditions = RuntimeSelectionDataHandler.setSelectedObjArray(adapter, selection) ?? [];
    return interaction.points().filter((node) => {
      const datum = DataGraphics.getContext(node);
      const members = memberPoints.read(adapter, node);
      // A member mark is compared by dimension name with the selection itself, other marks with
      // the conditions. One match is enough in either case.
      return members
        ? selection.some(({ data }) => memberPoints.isNamed(members, data))
        : conditions.some((checks) => selectionUtil.itemMatch(datum, checks));
    });
  } catch (error) {
    // The empty list makes the setter answer false and leave the selection untouched, so the
    // caller sees no exception.
    Logger.warn(`The selection can't be read: ${(error as Error).message}`);
    return [];
  }
}

export default selectionApi;
