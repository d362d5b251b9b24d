/*
 * Writes the uploader as a form inside a root element, with the visible controls first and the
 * hidden fields after them. The texts, the address and the two controls come from the uploader,
 * which must therefore have run its init. The file input isn't written here.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { FileUploader } from './FileUploader.ts';
import formFields from './fileUploader/formFields.ts';

const FileUploaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, uploader: FileUploader): void {
    const tooltip = uploader.getTooltip_AsString();

    rm.openStart('div', uploader).class('kawUiFup');
    rm.class(uploader.getButtonOnly() ? 'kawUiFupButtonOnly' : '');
    rm.class(uploader.oFileUploaderHelper.addFormClass() ?? '');
    rm.class(uploader.getEnabled() ? '' : 'kawUiFupDisabled');
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    rm.style('width', uploader.getWidth()).openEnd();

    rm.openStart('form', uploader.getId('fu_form')).style('display', 'inline-block');
    // Without this encoding, a form would send only the names of the files and not their contents.
    rm.attr('enctype', 'multipart/form-data').attr(
      'method',
      uploader.getHttpRequestMethod().toLowerCase(),
    );
    // A refused address becomes an empty action. The target bears the uploader's own frame id, so
    // the answer to a submit doesn't replace the page.
    rm.attr('action', uploader._getSafeUrl() ?? '')
      .attr('target', uploader.getId('frame'))
      .openEnd();
    rm.openStart('div')
      .class(uploader.bMobileLib ? '' : 'kawUiFupInp')
      .openEnd();
    renderControls(rm, uploader);
    renderHiddenFields(rm, uploader);
    rm.close('div').close('form').close('div');
  },
};

export default FileUploaderRenderer;

function renderControls(rm: RendererInterface, uploader: FileUploader): void {
  rm.openStart('div').class('kawUiFupGroup');
  rm.style('border', '0').style('cellPadding', '0').style('cellSpacing', '0').openEnd();
  rm.openStart('div').openEnd();

  // With the button alone, the text field is still rendered and merely hidden, so code that looks
  // for its element finds it.
  rm.openStart('div')
    .style('display', uploader.getButtonOnly() ? 'none' : '')
    .openEnd();
  rm.renderControl(uploader.oFilePath).close('div');

  rm.openStart('div').openEnd().renderControl(uploader.oBrowse);
  // Hidden from view and from the reading order, the text can still serve as a description for an
  // element that refers to its id.
  rm.openStart('span', uploader.getId('AccDescr'))
    .class('kawUiInvisibleText')
    .attr('aria-hidden', 'true');
  rm.openEnd().text(uploader._generateAccDescriptionText()).close('span');
  rm.close('div');

  rm.close('div').close('div');
}

/** The file input joins them after the rendering. */
function renderHiddenFields(rm: RendererInterface, uploader: FileUploader): void {
  rm.openStart('div').class('kawUiFupInputMask').openEnd();
  for (const { id, name, value } of formFields.getHidden(uploader)) {
    rm.voidStart('input', id).attr('type', 'hidden').attr('aria-hidden', 'true').attr('name', name);
    // Only undefined leaves the attribute out; an empty string is written as an empty value.
    if (value !== undefined) {
      rm.attr('value', value);
    }
    rm.voidEnd();
  }
  rm.close('div');
}
