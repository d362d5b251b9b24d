// Starts the runtime as any page would, and shows the cards. In the address, "cards=list,form" picks
// some of them, and "loading" shows their placeholders.
const query = new URLSearchParams(location.search);
const main = document.querySelector('main');
const manifests = await (await fetch('cards.json')).json();

kaw.ui.requireSync('kaw/ui/core/Core').boot();
await kaw.ui.requireSync('kaw/ui/integration/library-bootstrap')();
await new Promise((resolve) => kaw.ui.requireSync('kaw/ui/core/Theming').attachApplied(resolve));

const names = query.get('cards')?.split(',').filter(Boolean) ?? Object.keys(manifests);
const cards = names.map(createCard);
main.append(...cards);
await Promise.all(cards.map(whenReady));
main.ariaBusy = 'false';

function createCard(name) {
  return Object.assign(document.createElement('ui-integration-card'), {
    id: name,
    dataMode: 'Active',
    previewMode: query.has('loading') ? 'Abstract' : 'Off',
    manifest: manifests[name],
  });
}

function whenReady(card) {
  return new Promise((resolve) => card.addEventListener('stateChanged', resolve));
}
