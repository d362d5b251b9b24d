/** What the run for leftovers makes and destroys: cards of all kinds, and charts of the classic engine. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ChartPage } from './ChartPage.ts';
import type { Mortal } from './leftovers.ts';
import { NoteService } from './NoteService.ts';
import type { Version } from './noteMetadata.ts';
import { Random } from './Random.ts';
import { examples, fullSpecimens, type Specimen } from './specimens.ts';

/** The examples have no widget, no child card, no carousel, and few of the fields and filters. */
const FULL_CARDS = ['full-widget', 'full-object', 'full-chart', 'full-adaptive'];

/**
 * The run forks one job for each entry and hands over only its name, which is also the key of its
 * row in the printed table, so names must differ. The position chooses the platform: entry 0 runs
 * as android, entry 1 as ios, so an entry put in between moves those behind it to the other
 * platform.
 */
export function mortals(): Mortal[] {
  const full = fullSpecimens('Lorem').filter(({ name }) => FULL_CARDS.includes(name));
  return [
    ...[...examples(), ...full].map(card),
    ...(['v2', 'v4'] as const).map(notesCard),
    ...['chart', 'authored chart'].map(classicChart),
  ];
}

export function card(specimen: Specimen): Mortal {
  return {
    name: specimen.name,

    prepare(app, census) {
      // Served once for the whole runtime: the lives share this address and differ only in their
      // id.
      const url = app.serve(specimen);
      // Looked up when a life asks for it, which is after its refreshCard has been awaited, not
      // while the mortal is prepared.
      const cards = () => app.platform.window.kaw.ui.requireSync('kaw/bridge/cardRegistry')._cards;

      return async (id) => {
        await app.call('refreshCard', id, url);
        const section = app.manifestOf(id)?.['kaw.card'];
        // The card goes straight into the census, which holds it weakly. A variable for it in this
        // function would itself hold on to the card while the life lasts.
        census.add(cards().get(id)!.card!);

        app.requestImage(id, id);
        await app.platform.flush();
        // Counted before the card is operated, since input may start timers of its own, and after
        // the flush, so that work for the image is not taken for unrest.
        const timersAtRest = await app.countFirings();
        await app.operate(id, 'typed', 4);
        await app.call('destroyCard', id);
        const timersAfterEnd = await app.countFirings();

        // For these two types exactly one picture must have arrived: none is a fault, and so are
        // two.
        const hasImage = ['Analytical', 'Lumidra'].includes(section?.type);
        return [
          ...(timersAtRest > 0 ? ['timers fire though the card is answered'] : []),
          ...(timersAfterEnd > 0 ? ['timers fire though the card is gone'] : []),
          ...(!section || section.content?.message ? ['the card shows no content'] : []),
          ...(hasImage && app.received('updatedSVG').length !== 1 ? ['the card has no image'] : []),
        ];
      };
    },
  };
}

/** A component card that reads and changes notes in batches. */
export function notesCard(version: Version): Mortal {
  const name = `notes-${version}`;
  const dataSource = {
    uri: 'service/',
    type: 'OData',
    settings: { odataVersion: version === 'v4' ? '4.0' : '2.0' },
  };
  // The group "changes" is the one that the component submits by name. For v2, the two-way mode
  // lets the text set in the input reach the model, whose changes are then submitted.
  const settings =
    version === 'v4'
      ? { updateGroupId: 'changes', autoExpandSelect: true, operationMode: 'Server' }
      : { defaultBindingMode: 'TwoWay' };
  const manifest = {
    'kaw.app': { id: 'steady.notes', type: 'card', dataSources: { notes: dataSource } },
    'kaw.zt5': { models: { '': { dataSource: 'notes', settings } } },
    'kaw.card': { type: 'Component', header: { title: 'Notes' }, content: {} },
  };
  // Read as text, because it is answered over the platform's network and runs within the app, not
  // in this process.
  const component = readFileSync(join(import.meta.dirname, 'notesComponent.js'), 'utf8');

  return {
    name,

    prepare(app, census) {
      const { network } = app.platform;
      const folder = `https://healthy.example/${name}`;
      // One service outlasts the lives, so each life finds the note as the one before has left it.
      const service = new NoteService(network, `${folder}/service`, version, new Random(0, 0));
      network.answer(`${folder}/Component.js`, component);
      const live = card({ name, files: { 'manifest.json': manifest } }).prepare(app, census);

      return async (id) => {
        // Compared by identity below: a save must put another object in the place of "n1". A
        // service that altered the note in place would have a fault reported for each life.
        const before = service.notes.get('n1');
        const faults = await live(id);
        // The component writes Date.now() into the note. A step of the clock between lives keeps
        // the next text from equalling the one already saved, which would leave nothing to change.
        await app.platform.clock.advance(1);
        return service.notes.get('n1') === before ? [...faults, 'no change is saved'] : faults;
      };
    },
  };
}

/** The types take turns. */
export function classicChart(kind: string): Mortal {
  return {
    name: `classic ${kind}`,

    prepare(app, census) {
      const page = new ChartPage(app);
      const { open, write } = page.documents[kind];
      const types = ChartPage.typesFor(kind);
      // Kept as text, so that each life parses a document of its own and no chart shares objects
      // with an earlier one.
      const saved = types.map((type) => JSON.stringify(write(type)));
      const parse = app.platform.run('JSON.parse') as typeof JSON.parse;
      let turn = 0;

      return async () => {
        // The turn runs on from the warm-up into the counted lives: with three types, turns 0 to 3
        // give the indexes 0, 1, 2, 0. A warm-up shorter than the list leaves some types to be
        // drawn first while growth is measured.
        const index = turn++ % types.length;
        const element = page.addElement();
        const chart = open(parse(saved[index]), element, types[index]);
        census.add(chart);
        await app.waitUntil(() => app.platform.clock.timerCount === 0);
        const timersAtRest = await app.countFirings();
        // Asked before the chart is destroyed and its element removed, as the drawing may go with
        // them.
        const isDrawn = element.querySelector('svg, canvas');
        chart.destroy();
        element.remove();
        return [
          ...(timersAtRest > 0 ? [`timers fire though "${types[index]}" is drawn`] : []),
          ...(isDrawn ? [] : [`"${types[index]}" is not drawn`]),
        ];
      };
    },
  };
}
