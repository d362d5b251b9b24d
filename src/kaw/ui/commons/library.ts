/**
 * Controls of an older kind, which chart authoring and older business controls are made of. They are
 * those of the mobile library where that has them, under the names and settings that their users know.
 */
import type { ValueOf } from '../../base/util/enumOf.ts';
import '../../m/library.ts';
import declareLibrary from '../core/lib/declareLibrary.ts';

const settings = {
  name: 'kaw.ui.commons',
  dependencies: ['kaw.ui.core', 'kaw.m'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {
  /** BareShell has neither toolbars nor a footer. */
  RowRepeaterDesign: ['Standard', 'Transparent', 'BareShell'],
  /** Mixed stands for several things that differ. */
  TriStateCheckBoxState: ['Unchecked', 'Mixed', 'Checked'],
});

export type TriStateCheckBoxState = ValueOf<typeof library.TriStateCheckBoxState>;

export default library;
