import { beforeEach, describe, expect, it } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
    app.platform.window.kaw.ui
      .requireSync('kaw/base/i18n/Localization')
      .setTimezone('America/New_York');
    await app.call('refreshCard', 'team', 'https://files.example/calendar/manifest.json');
  });

  const card = () => app.manifestOf('team')?.['kaw.card'];
  const titles = () => card().content.items.map((item: { title: string }) => item.title);

  it('resolves the day of the data with its appointments, special dates and legend', async () => {
    const { header, content } = card();
    expect([titles(), header.status.text]).toEqual([
      ['Stand-up', 'Supplier visit', 'Stocktaking'],
      '2 of 3',
    ]);
    expect(content).toMatchObject({
      date: '2027-01-12T05:00:00.000Z',
      specialDates: [{ startDate: '2027-01-01T05:00:00.000Z', type: 'Type08' }],
      legendItems: ['Public holiday', 'Plant closed', 'Team', 'Partners'].map((text) => ({ text })),
    });

    await app.call('performAction', 'team', '/kaw.card/content/items/1');
    await app.call('performAction', 'team', '/kaw.card/content/moreItems');
    expect(app.platform.openedUrls).toEqual([
      'https://team.example/events/2',
      'https://team.example/events',
    ]);
    expect([app.received('updatedManifest').length, logged]).toEqual([1, []]);
  });

  it('shows no free day where its server answers with a text', async () => {
    app.platform.network.answer('https://files.example/calendar/agenda.json', {
      headers: { 'Content-Type': 'text/plain' },
      body: 'Down for maintenance',
    });
    await app.call('refreshCard', 'team', 'https://files.example/calendar/manifest.json');
    expect(card().content.message).toMatchObject({ type: 'error' });
    expect(logged.splice(0)).toEqual([expect.stringContaining('in place of JSON')]);
  });

  it.each(['soon', null, '0001-01-01T00:00Z', '2026-02-30', '02.02.2027', 'Mai 2027'])(
    'stays where it is when the date is %s',
    async (date) => {
      await app.call('setCalendarDate', 'team', date);
      expect(app.received('updatedManifest')).toHaveLength(1);
    },
  );

  it.each([
    ['2027-01-13T15:00:00', ['Stocktaking'], '1 of 1', 'Type08'],
    ['2027-02-03T15:00:00', ['Trade fair'], '1 of 1', 'Type10'],
    ['2027-02-02', ['Trade fair'], '1 of 1', 'Type10'],
  ])('answers setCalendarDate of %s with one manifest', async (date, expected, status, type) => {
    await app.call('setCalendarDate', 'team', date);

    const { header, content } = card();
    expect([titles(), header.status.text, content.moreItems]).toEqual([
      expected,
      status,
      undefined,
    ]);
    expect(content.specialDates).toMatchObject([{ type }]);
    expect([app.received('updatedManifest').length, logged]).toEqual([2, []]);
  });

  it('says nothing of the days of another month before its extension has loaded them', async () => {
    const folder = 'https://files.example/roster/';
    const { network } = app.platform;
    network.answer(`${folder}manifest.json`, { json: rosterCard });
    network.answer(`${folder}Roster.js`, rosterExtension);
    for (const month of ['2027-01', '2027-02']) {
      const duty = { title: `Duty in ${month}`, day: `${month}-03T08:00` };
      network.answer(`${folder}${month}`, { json: [duty] });
    }
    await app.call('refreshCard', 'team', `${folder}manifest.json`);

    app.platform.events.length = 0;
    await app.call('setCalendarDate', 'team', '2027-02-03');
    expect([titles(), app.received('updatedManifest').length]).toEqual([['Duty in 2027-02'], 1]);
  });
});

const rosterCard = {
  'kaw.app': { id: 'test.roster', type: 'card' },
  'kaw.card': {
    type: 'Calendar',
    extension: './Roster',
    data: { extension: { method: 'load' } },
    content: {
      date: '2027-01-03',
      item: { path: '/', template: { title: '{title}', startDate: '{day}', endDate: '{day}' } },
    },
  },
};

const rosterExtension = `kaw.ui.define(['kaw/ui/integration/Extension'], (Extension) =>
  Extension.extend('test.roster.Roster', {
    init() {
      Extension.prototype.init.call(this);
      this.attachAction((event) => {
        const { firstDate } = event.getParameter('parameters');
        if (firstDate) {
          this.middle = new Date(firstDate.getTime() + 14 * 864e5);
          this.getCard().refreshData();
        }
      });
    },
    load() {
      const month = this.middle ? this.middle.toISOString().slice(0, 7) : '2027-01';
      return this.getCard().request({ url: month });
    },
  }))`;
