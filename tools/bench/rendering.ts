/**
 * Measures the rendering of a tree of 1,000 controls: the time per control to write it, to write it
 * again unchanged and to change one text, and whether memory stays flat when it is created and
 * destroyed a hundred times. Run it with `npm run bench:rendering`.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { createPlatform } from '../../platform/index.ts';
import type { Label as LabelClass } from '../../src/kaw/m/Label.ts';
import type { Text as TextClass } from '../../src/kaw/m/Text.ts';
import type { VBox as VBoxClass } from '../../src/kaw/m/VBox.ts';
import { startFromSources } from '../sourceRuntime.ts';

const GROUPS = 333;
const ROUNDS = 100;
/** Megabytes that the last rounds may need beyond the first ones. */
const ALLOWED_GROWTH = 2;

const platform = createPlatform({ realm: 'shared' });
platform.publish();
startFromSources();

const VBox = kaw.ui.requireSync<typeof VBoxClass>('kaw/m/VBox');
const Label = kaw.ui.requireSync<typeof LabelClass>('kaw/m/Label');
const Text = kaw.ui.requireSync<typeof TextClass>('kaw/m/Text');

setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

/** Runs after everything that has changed was rendered. */
const nextRendering = () => new Promise((resolve) => setTimeout(resolve, 0));

function createTree(): VBoxClass {
  const tree = new VBox('tree');
  for (let index = 0; index < GROUPS; index += 1) {
    const group = new VBox();
    group.addItem(new Label({ text: `Label ${index}`, showColon: true }));
    group.addItem(new Text({ text: `Text ${index}` }));
    tree.addItem(group);
  }
  return tree;
}

const times = new Map<string, number[]>();

async function measure(name: string, action: () => void): Promise<void> {
  const start = performance.now();
  action();
  await nextRendering();
  times.set(name, [...(times.get(name) ?? []), performance.now() - start]);
}

document.body.innerHTML = '<div id="area"></div>';
const memory: number[] = [];
for (let round = 0; round < ROUNDS; round += 1) {
  let tree!: VBoxClass;
  await measure('create', () => {
    tree = createTree();
  });
  await measure('render', () => tree.placeAt('area'));
  await measure('render again', () => tree.invalidate());
  const group = tree.getItems()[GROUPS >> 1] as VBoxClass;
  const text = group.getItems()[1] as TextClass;
  await measure('change one text', () => text.setText('changed'));
  if (text.getDomRef()?.textContent !== 'changed') {
    throw new Error('The changed text is not in the document');
  }
  await measure('destroy', () => tree.destroy());

  if (round % 10 === 9) {
    collectGarbage();
    memory.push(process.memoryUsage().heapUsed / 2 ** 20);
  }
}

const controls = 3 * GROUPS + 1;
for (const [name, values] of times) {
  const median = values.toSorted((a, b) => a - b)[values.length >> 1];
  const each = ((median / controls) * 1000).toFixed(1);
  console.log(`${name.padEnd(16)} ${median.toFixed(1).padStart(7)} ms, ${each} µs a control`);
}
console.log(`memory after each ten rounds: ${memory.map((size) => size.toFixed(1)).join(' ')} MB`);
if (memory.at(-1)! - memory[1] > ALLOWED_GROWTH) {
  throw new Error('Memory grows: something is left of destroyed controls');
}
process.exit();
