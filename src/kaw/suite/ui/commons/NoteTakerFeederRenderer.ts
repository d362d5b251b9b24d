/*
 * Writes the HTML of the feeder from top to bottom: toolbar, tag picker, fields, attachment panel
 * and add button, with the uploader last. It creates no controls but places those that init has
 * made, so it depends on the feeder's fields and on its attachment being there.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { NoteTakerFeeder } from './NoteTakerFeeder.ts';
import slidingPanel from './notetaker/slidingPanel.ts';

const CLASS = 'kawSuiteUiCommonsNoteTakerFeeder';

const NoteTakerFeederRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, feeder: NoteTakerFeeder): void {
    const attachment = feeder._attachment;
    rm.openStart('div', feeder).class(CLASS).openEnd();

    rm.openStart('div').class(`${CLASS}Toolbar`).attr('role', 'toolbar').openEnd();
    rm.renderControl(feeder._thumbs.up).renderControl(feeder._thumbs.down);
    rm.renderControl(feeder._oTagButton).renderControl(attachment.button);
    rm.close('div').renderControl(feeder._tagPicker);

    rm.openStart('div', feeder.getId('body')).class(`${CLASS}Body`);
    rm.class(attachment.exists() ? `${CLASS}BodyWithAttachment` : '').openEnd();
    rm.renderControl(feeder._oTitle).renderControl(feeder._oRequiredLbl);
    rm.renderControl(feeder._oBody).close('div');

    // The panel and its controls are written even without a file. Whether one exists only affects
    // what slidingPanel adds to the tag, which must happen before openEnd.
    rm.openStart('div', feeder.getId('attachment-panel')).class(`${CLASS}Attachment`);
    slidingPanel.write(rm, attachment.exists()).openEnd();
    rm.renderControl(attachment.link).renderControl(attachment.loadingLabel);
    rm.renderControl(attachment.deleteButton).close('div');

    rm.openStart('div').class(`${CLASS}Buttons`).openEnd();
    rm.renderControl(feeder._oAddButton).close('div');
    // The uploader stands outside the panel, and the last close ends the feeder's root element.
    rm.renderControl(attachment.uploader).close('div');
  },
};

export default NoteTakerFeederRenderer;
