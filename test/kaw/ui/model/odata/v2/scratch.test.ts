/*
 * Prints what a model does with new entries that are taken back, and with a row that is changed
 * and submitted again while its first POST is being answered. Nothing is asserted, so the console
 * output is the result.
 */
import { it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

it('x', async () => {
  vi.spyOn(Log, 'error').mockImplementation((...a) => console.log('LOG', ...a.slice(0, 2)));
  const service = new ScriptedService(shopMetadata);
  const model = new ODataModel(service.url, { refreshAfterChange: false });
  await platform.flush();
  const context = model.createEntry('/Products')!;
  const inactive = model.createEntry('/Products', { inactive: true })!;
  // Handles a rejection of the promise, which would otherwise count as an unhandled one.
  context.created()?.catch((e) => console.log('rejected', e));
  model.resetChanges(undefined, false, true);
  await platform.flush();
  console.log(
    typeof model.getObject('', context),
    typeof inactive.getObject(),
    Object.keys(model.oData),
  );
  const a = model.createEntry('/Products', {
    properties: { Name: 'New' },
    success: () => console.log('success'),
  })!;
  let posts = 0;
  service.answers['POST Products'] = ({ data }) => {
    posts += 1;
    // Runs inside the answer to the first POST, before the entity with its key is returned.
    model.setProperty('Name', 'Later', a);
    model.submitChanges({ success: (d) => console.log('second', Object.keys(d)) });
    return { d: service.entity('Products(7)', { ...data, ID: 7 }) };
  };
  model.submitChanges();
  await platform.flush();
  console.log(
    a.getPath(),
    a.isTransient(),
    posts,
    service.log,
    JSON.stringify(service.requests.at(-1)?.data),
  );
});
