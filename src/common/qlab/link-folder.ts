/**
 * The message of a failed QLab discovery: the operator has to choose a folder first that the program and QLab share.
 */
export const QLAB_LINK_FOLDER_REQUIRED = "qlab_link_folder_required";
