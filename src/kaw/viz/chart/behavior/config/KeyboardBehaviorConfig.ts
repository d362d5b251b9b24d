/*
 * Binds keyboard and chart lifecycle events to one handler, by method name, so a method renamed in
 * the handler has to be renamed here too. Several events share a method: the four arrows, enter
 * and space, and a finished re-render and a plot scroll. No entry names targets or chart types, so
 * nothing here narrows where the events apply.
 */
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import KeyboardBehaviorHandler from './handler/KeyboardBehaviorHandler.ts';

/** The keys of every chart type. They come only while "interaction.enableKeyboard" is on. */
const KeyboardBehaviorConfig: BehaviorDefinition[] = [
  classDefinition({
    id: 'keyboardBehaviorDefinition',
    handler: KeyboardBehaviorHandler,
    triggerEvent: [
      { name: 'tab', method: 'tab' },
      { name: 'uparrow', method: 'navigateByArrow' },
      { name: 'downarrow', method: 'navigateByArrow' },
      { name: 'leftarrow', method: 'navigateByArrow' },
      { name: 'rightarrow', method: 'navigateByArrow' },
      { name: 'enter', method: 'activateFocused' },
      { name: 'space', method: 'activateFocused' },
      { name: 'blur', method: 'leave' },
      { name: 'afterChartRendered', method: 'rendered' },
      { name: 'reRenderComplete', method: 'moved' },
      { name: 'plotScroll', method: 'moved' },
      { name: 'beforeBehaviorUnloaded', method: 'unloaded' },
    ],
  }),
];

export default KeyboardBehaviorConfig;
