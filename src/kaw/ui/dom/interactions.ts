/**
 * The wrapped elements of the document, which can here also be dragged, dropped, sorted, selected and
 * resized: the one place that knows which library provides that. It loads with its first user only.
 */
/// <reference types="jqueryui" />
import jQuery from './jQuery.ts';
import 'jquery-ui/ui/version';
import 'jquery-ui/ui/widget';
import 'jquery-ui/ui/data';
import 'jquery-ui/ui/plugin';
import 'jquery-ui/ui/scroll-parent';
import 'jquery-ui/ui/disable-selection';
import 'jquery-ui/ui/widgets/mouse';
import 'jquery-ui/ui/widgets/draggable';
import 'jquery-ui/ui/widgets/droppable';
import 'jquery-ui/ui/widgets/resizable';
import 'jquery-ui/ui/widgets/selectable';
import 'jquery-ui/ui/widgets/sortable';

export default jQuery;
