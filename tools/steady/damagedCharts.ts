/**
 * A saved chart can be shown, or somebody is told why not. What chart authoring and the classic engine save, and
 * the templates and chart types that others write for it, come damaged. The healthy one is opened behind each, and
 * has to look as ever.
 */
import { CaseWatch, type Outcome } from './CaseWatch.ts';
import { ChartPage } from './ChartPage.ts';
import { damage } from './damage.ts';
import { isClear } from './isClear.ts';
import type { Random } from './Random.ts';
import type { WatchedApp } from './WatchedApp.ts';

interface Healthy {
  text: string;
  picture: string;
}

export function damagedCharts(app: WatchedApp) {
  const page = new ChartPage(app);
  const parse = app.platform.run('JSON.parse') as typeof JSON.parse;
  const known = new Map<string, Healthy>();

  /** Shows the chart for a while. Answers its picture, or the message of the error. */
  const show = async (kind: string, text: string, type: string) => {
    const element = page.addElement();
    try {
      const chart = page.documents[kind].open(parse(text), element, type);
      await app.waitUntil(() => app.platform.clock.timerCount === 0);
      const picture = pictureOf(element);
      chart.destroy();
      return { picture };
    } catch (error) {
      return { message: String((error as Error)?.message ?? error) };
    } finally {
      element.remove();
    }
  };

  const getHealthy = async (kind: string, type: string): Promise<Healthy> => {
    const key = `${kind} ${type}`;
    if (!known.has(key)) {
      const text = JSON.stringify(page.documents[kind].write(type));
      const { picture = '' } = await show(kind, text, type);
      known.set(key, { text, picture });
    }
    return known.get(key)!;
  };

  return async (random: Random): Promise<Omit<Outcome, 'number'>> => {
    const kind = random.pick(Object.keys(page.documents));
    const type = random.pick(ChartPage.typesFor(kind));
    const healthy = await getHealthy(kind, type);
    const watch = new CaseWatch(app);
    const files = { 'manifest.json': JSON.parse(healthy.text) };
    const { texts, damages } = damage({ name: kind, files }, random);

    const { picture, message } = await show(kind, texts['manifest.json'], type);
    // what authoring has saved need not hold a chart
    const isEmpty = kind === 'authored chart' && !/"vizInstance":{/.test(texts['manifest.json']);
    watch.demand(picture || message || isEmpty, 'neither a chart nor an error');
    watch.demand(!message || isClear(message), `unclear: ${message}`);
    const behind = await show(kind, healthy.text, type);
    watch.demand(
      healthy.picture && behind.picture === healthy.picture,
      `the healthy chart is disturbed: ${behind.message ?? ''}`,
    );

    await watch.expectNothingLeft();
    return {
      description: `${kind}, ${type}: ${damages.join('; ').replaceAll('manifest.json', '')}`,
      figures: { 'charts drawn': Number(!!picture), 'charts refused': Number(!!message) },
      ...watch.result,
    };
  };
}

/** The ids within it are new each time. */
function pictureOf(element: HTMLElement): string {
  const drawings = [...element.querySelectorAll('svg, canvas')];
  return drawings
    .map((drawing) => drawing.outerHTML.replace(/(?<=id="|by="|url\(#)[^")]+/g, ''))
    .join('');
}
