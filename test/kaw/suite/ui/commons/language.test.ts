/** Business controls on a page whose user changes the language. */
import { beforeEach, expect, it } from 'vitest';
import Localization from '../../../../../src/kaw/base/i18n/Localization.ts';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { CalculationBuilder } from '../../../../../src/kaw/suite/ui/commons/CalculationBuilder.ts';
import { ChartContainer } from '../../../../../src/kaw/suite/ui/commons/ChartContainer.ts';
import { ChartContainerContent } from '../../../../../src/kaw/suite/ui/commons/ChartContainerContent.ts';
import { DateRangeScroller } from '../../../../../src/kaw/suite/ui/commons/DateRangeScroller.ts';
import { DateRangeSlider } from '../../../../../src/kaw/suite/ui/commons/DateRangeSlider.ts';
import { InfoTile } from '../../../../../src/kaw/suite/ui/commons/InfoTile.ts';
import { ImageEditor } from '../../../../../src/kaw/suite/ui/commons/imageeditor/ImageEditor.ts';
import { ImageEditorContainer } from '../../../../../src/kaw/suite/ui/commons/imageeditor/ImageEditorContainer.ts';
import { MicroProcessFlow } from '../../../../../src/kaw/suite/ui/commons/MicroProcessFlow.ts';
import { MicroProcessFlowItem } from '../../../../../src/kaw/suite/ui/commons/MicroProcessFlowItem.ts';
import { NoteTaker } from '../../../../../src/kaw/suite/ui/commons/NoteTaker.ts';
import { NoteTakerCard } from '../../../../../src/kaw/suite/ui/commons/NoteTakerCard.ts';
import { Graph } from '../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { ProcessFlow } from '../../../../../src/kaw/suite/ui/commons/ProcessFlow.ts';
import { ProcessFlowLaneHeader } from '../../../../../src/kaw/suite/ui/commons/ProcessFlowLaneHeader.ts';
import { TargetFilter } from '../../../../../src/kaw/suite/ui/commons/TargetFilter.ts';
import { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { TimelineItem } from '../../../../../src/kaw/suite/ui/commons/TimelineItem.ts';
import { TAccount } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccount.ts';
import { TAccountGroup } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccountGroup.ts';
import { TAccountPanel } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccountPanel.ts';
import { UnifiedThingInspector } from '../../../../../src/kaw/suite/ui/commons/UnifiedThingInspector.ts';
import type { Control } from '../../../../../src/kaw/ui/core/Control.ts';
import ElementRegistry from '../../../../../src/kaw/ui/core/ElementRegistry.ts';
import localization from '../../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { platform } from '../../../../support/platform.ts';

// The registry is passed as a function and read when the language changes, so controls created
// later in a test are found as well. English is set again each time because the tests below end in
// German.
beforeEach(() => {
  localization.registerForUpdate('Elements', () => ElementRegistry.all() as Record<string, object>);
  Localization.setLanguage('en');
});

/**
 * Months count from 0, so this is the first of May, a month whose name differs between the two
 * languages: May and Mai.
 */
const event = () => new TimelineItem({ dateTime: new Date(2026, 4, 1), title: 'A', text: 'a' });

/**
 * Functions rather than controls, because each family is created twice, once before and once after
 * the change of language. The settings switch on the parts that carry texts of the control itself,
 * such as toolbars, legends and states. An entry needs at least one text that differs between
 * English and German, or its test fails.
 */
const FAMILIES: Record<string, () => Control> = {
  CalculationBuilder: () => new CalculationBuilder({ expression: '1 + 2', showInputToolbar: true }),
  ChartContainer: () =>
    new ChartContainer({
      showLegendButton: true,
      showPersonalization: true,
      showSelectionDetails: true,
      content: new ChartContainerContent({ content: new Text() }),
    }),
  DateRangeScroller: () => new DateRangeScroller(),
  DateRangeSlider: () => new DateRangeSlider(),
  Graph: () => new Graph({ noData: true }),
  ImageEditorContainer: () => new ImageEditorContainer({ imageEditor: new ImageEditor() }),
  InfoTile: () => new InfoTile({ state: 'Failed' }),
  MicroProcessFlow: () =>
    new MicroProcessFlow({ content: new MicroProcessFlowItem({ state: 'Error' }) }),
  NoteTaker: () => new NoteTaker({ cards: new NoteTakerCard({ body: 'a', tags: ['b'] }) }),
  ProcessFlow: () =>
    new ProcessFlow({ lanes: new ProcessFlowLaneHeader({ laneId: 'a', text: 'A' }) }),
  TAccountPanel: () =>
    new TAccountPanel({
      content: new TAccountGroup({ accounts: new TAccount({ measureOfUnit: 'EUR' }) }),
    }),
  TargetFilter: () => new TargetFilter(),
  Timeline: () => new Timeline({ content: event(), enableSocial: true }),
  'Timeline by month': () => new Timeline({ content: event(), groupByType: 'Month' }),
  UnifiedThingInspector: () =>
    new UnifiedThingInspector({ configurationVisible: true, actions: new Button() }),
};

/** What can be read or heard. */
function findTexts(control: Control): string[] {
  // The selector `*` finds only descendants, so the root is added by hand. It comes last in each
  // result, which does no harm as long as both sides of a comparison are collected in the same
  // way.
  const elements = [...control.getDomRef()!.querySelectorAll('*'), control.getDomRef()!];
  // Gives three attributes for each element, with an empty string for a missing one, and then its
  // own text nodes (nodeType 3). Taking only direct children keeps a text from being counted again
  // for each of its ancestors. Since missing attributes are kept as well, a difference in
  // structure shows up in the comparison too.
  return elements.flatMap((element) => [
    ...['title', 'aria-label', 'placeholder'].map((name) => element.getAttribute(name) ?? ''),
    ...[...element.childNodes]
      .filter(({ nodeType }) => nodeType === 3)
      .map((node) => node.nodeValue!),
  ]);
}

/**
 * Calls `create` only here, so the control takes its first texts from the language that is set at
 * this moment.
 */
async function show(create: () => Control): Promise<Control> {
  const control = create().placeAt('content');
  await platform.flush();
  return control;
}

it.each(Object.entries(FAMILIES))('%s says all of it in the new one', async (_name, create) => {
  const control = await show(create);
  const former = findTexts(control);
  Localization.setLanguage('de');
  await platform.flush();
  const present = findTexts(control);
  // The texts are already copied as strings. Removing the first control now leaves the place free,
  // so the second one is rendered under the same conditions.
  control.destroy();

  const fresh = await show(create);
  // A control created in German serves as the measure, so no translations have to be written down
  // here. A text that was fixed when the control was created would still be English in `present`
  // and differ.
  expect(present).toEqual(findTexts(fresh));
  // Without this check, a control that shows no translated text at all would pass the comparison
  // above.
  expect(present).not.toEqual(former);
  fresh.destroy();
});

// Two kinds of text must not simply be reset to their default in the new language: one that the
// application has set, and one that depends on what the control is doing.
it('leaves the texts of the application, and those that tell a state', async () => {
  const graph = (await show(() => new Graph('graph', { noData: true }))) as Graph;
  const textOf = (name: string) => (ElementRegistry.get(`graph-${name}`) as Button).getText();
  // Set before the change of language, so the update meets a text that is no longer the button's
  // default.
  (ElementRegistry.get('graph-fit') as Button).setText('All of it');
  // In full screen the button offers the way back. After the change it has to say so in German,
  // and not fall back to the text for entering full screen.
  graph._toggleFullScreen();
  Localization.setLanguage('de');
  await platform.flush();

  expect([textOf('fit'), textOf('fullScreen')]).toEqual(['All of it', 'Vollbildmodus beenden']);
  // Also frees the fixed id 'graph' and the ids derived from it.
  graph.destroy();
});
