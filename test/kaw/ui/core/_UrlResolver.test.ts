/*
 * Checks to which base the bundle URLs in a resource configuration are resolved. The settings are
 * changed in place, so each case passes an object and then reads the same object. Expected values
 * are relative to the page and not full addresses.
 */
import { expect, it } from 'vitest';
import _UrlResolver from '../../../../src/kaw/ui/core/_UrlResolver.ts';

/**
 * The manifest base ends in a file name, which falls away when a relative URL is resolved:
 * "texts.properties" becomes "manifests/texts.properties".
 */
const options = {
  baseURI: 'https://cards.example/component/',
  manifestBaseURI: 'https://cards.example/manifests/manifest.json',
};
const bundleUrl = 'texts.properties';

// A base named in the settings goes before relativeTo of the options, and without either the
// component counts. URLs that are absolute, or begin with a slash, stay as they are.
it.each([
  [{ bundleUrl }, {}, 'component/texts.properties'],
  [{ bundleUrl }, { relativeTo: 'manifest' }, 'manifests/texts.properties'],
  [
    { bundleUrl, bundleUrlRelativeTo: 'component' },
    { relativeTo: 'manifest' },
    'component/texts.properties',
  ],
  [{ bundleUrl, bundleUrlRelativeTo: 'shared/i18n/' }, {}, 'shared/i18n/texts.properties'],
  [{ bundleUrl: '/texts.properties' }, {}, '/texts.properties'],
  [{ bundleUrl: 'https://other/t.properties' }, {}, 'https://other/t.properties'],
  [{ bundleUrl }, { alreadyResolvedOnRoot: true }, bundleUrl],
])('resolves %j with %j', (settings, more, result) => {
  _UrlResolver._processResourceConfiguration(settings, { ...options, ...more });
  expect(settings.bundleUrl).toBe(result);
});

it('resolves what is inside, each relative to its own base or that of its parent', () => {
  const settings = {
    bundleUrl,
    bundleUrlRelativeTo: 'manifest',
    terminologies: {
      oil: { bundleUrl },
      retail: { bundleUrl, bundleUrlRelativeTo: 'component' },
    },
    enhanceWith: [{ bundleUrl, terminologies: { oil: { bundleUrl: '../oil.properties' } } }],
  };
  // The flag spares the outermost bundleUrl only. Everything inside is still resolved, and takes
  // over the base "manifest" unless it names its own.
  _UrlResolver._processResourceConfiguration(settings, {
    ...options,
    alreadyResolvedOnRoot: true,
  });
  // From "manifests/", the URL "../oil.properties" goes up one folder, which leaves
  // "oil.properties".
  expect(settings).toMatchObject({
    bundleUrl,
    terminologies: {
      oil: { bundleUrl: 'manifests/texts.properties' },
      retail: { bundleUrl: 'component/texts.properties' },
    },
    enhanceWith: [
      {
        bundleUrl: 'manifests/texts.properties',
        terminologies: { oil: { bundleUrl: 'oil.properties' } },
      },
    ],
  });
});
