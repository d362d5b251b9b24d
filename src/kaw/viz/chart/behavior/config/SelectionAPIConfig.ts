import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import SelectionAPIHandler from './handler/SelectionAPIHandler.ts';

/** The table by which a chart's user reads and sets the selection. */
const SelectionAPIConfig: BehaviorDefinition[] = [
  classDefinition({
    id: 'selectionAPIDefinition',
    handler: SelectionAPIHandler,
    triggerEvent: [{ name: 'afterBehaviorLoaded', method: 'initialize' }],
  }),
];

export default SelectionAPIConfig;
