/*
 * Prepares the spoken description when a chart gets the focus, and leaves composing the text to
 * ScreenReaderUtil.
 */
import type { LogicalEvent } from '../../../framework/interaction/events.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import ScreenReaderUtil from './ScreenReaderUtil.ts';

/** A chart that cannot be walked by keys describes all that it shows, once it gets the focus. */
const ScreenReaderConfig: BehaviorDefinition[] = [
  {
    id: 'focus_chart_on_non_interactive_mode',
    triggerEvent: { name: 'focusOnChart' },
    handler({ data }: LogicalEvent<'focusOnChart'>, service: InteractionService) {
      const isStill = service.getProperties().get('interaction.noninteractiveMode');
      const describe = () => ScreenReaderUtil.setNonInteractiveScreenReaderDesc(data, service);

      // The old description goes first: while its mark is on the container, the describing
      // function returns early and the former text would stay.
      ScreenReaderUtil.clearNonInteractiveAria(service, data);
      // The text is composed at focusin, not here; an interactive chart passes null instead of a
      // listener.
      data.rootContainer.on('focusin.screenReader', isStill ? describe : null);
    },
  },
];

export default ScreenReaderConfig;
