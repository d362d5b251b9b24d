import engineFeeding from './engineFeeding.ts';
import feedAdmission from './feedAdmission.ts';
import feedDefinitions from './feedDefinitions.ts';
import feedLists from './feedLists.ts';
import measureNames from './measureNames.ts';
import trellisFeeds from './trellisFeeds.ts';

/** All that is known of the feeds of charts: what may go where, and what the engine makes of it. */
const FeedUtils = {
  ...trellisFeeds,
  ...feedDefinitions,
  ...feedAdmission,
  ...feedLists,
  ...measureNames,
  ...engineFeeding,
};

export default FeedUtils;
