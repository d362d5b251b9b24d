import cardLog from '../../util/cardLog.ts';
import { DataProviderFactory } from '../../util/DataProviderFactory.ts';
import Utils from '../../util/Utils.ts';
import type { Card } from '../Card.ts';

/** Builds the parts of a card from its processed manifest. Each step may rely on those before it. */
function applySettings(card: Card, keepsFilters: boolean): void {
  const { _processing: manifest, _parts: parts, _data: data, _models: models } = card;
  const { modelSizeLimit, loadingDelay } = manifest.getConfiguration();
  const keepsForm = keepsFilters && parts.isFormSame();

  // who has asked for new data before gets it now
  card._readiness.restart();
  models.setParameters(card.getCombinedParameters() ?? {});
  checkMockData(card);
  models.setSizeLimit(Utils.toCount(modelSizeLimit));
  card.getAggregation('_loadingProvider')?.applyDelay(Utils.toCount(loadingDelay) ?? 0);
  data.createServices(manifest.get('/kaw.zt5/services'));
  if (keepsFilters) {
    card._readiness.report('_filterBarReady');
  } else {
    card._filters.apply();
  }
  data.apply(manifest.get('/kaw.card/data'), keepsForm);
  parts.applyActions();
  parts.applyHeader();
  parts.applyPaginator();
  parts.applyFooter();
  parts.applyContent(keepsForm);
  if (keepsForm) {
    // the failures of the former parts are forgotten
    card._errors.updateRequestMessage();
  }
  card.fireManifestApplied();
}

/** A preview must not reach out for real data. */
function checkMockData(card: Card): void {
  if (card.getPreviewMode() !== 'MockData') {
    return;
  }
  const provides = DataProviderFactory.isProvidingConfiguration;
  const sections = card._processing.getWrapper()?.findDataSections() ?? [];
  if (sections.some((section) => provides(section) && !provides(section.mockData))) {
    cardLog.info(
      "'mockData' configuration is missing, but the card 'previewMode' is 'MockData'. Abstract mode will be used instead.",
    );
    card.setProperty('previewMode', 'Abstract');
  }
}

export default applySettings;
