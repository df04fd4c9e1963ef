/**
 * Message code for a failed QLab discovery: the operator must first choose the folder in which QLab finds the
 * launch token.
 */
export const QLAB_LINK_FOLDER_REQUIRED = "qlab_link_folder_required";
