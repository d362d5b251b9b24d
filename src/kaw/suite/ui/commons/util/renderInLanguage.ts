/**
 * What the controls of this library write themselves, such as labels for screen readers and dates, is in the
 * language of the page. They are rendered again when that changes.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import { ManagedMetadata } from '../../../../ui/base/ManagedMetadata.ts';
import type { Metadata } from '../../../../ui/base/Metadata.ts';
import ElementRegistry from '../../../../ui/core/ElementRegistry.ts';

const renderInLanguage = {
  start(): void {
    Localization.attachChange(() => {
      for (const element of Object.values(ElementRegistry.all())) {
        if (isOurs(element.getMetadata())) {
          element.invalidate();
        }
      }
    });
  },
};

export default renderInLanguage;

/** Applications derive controls of their own from these. */
function isOurs(metadata: Metadata | undefined): boolean {
  return (
    metadata instanceof ManagedMetadata &&
    (metadata.getLibraryName() === 'kaw.suite.ui.commons' || isOurs(metadata.getParent()))
  );
}
