/** The templates that fill an Adaptive Cards payload with data. */
// by its path: the package's index would bring the renderer's sources before the compiler
import { Template } from 'adaptivecards-templating/lib/template-engine';

export default Template;
