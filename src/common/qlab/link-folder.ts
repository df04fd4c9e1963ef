/** The message of a QLab discovery that could not run, because no folder for the link with QLab was chosen yet. */
export const QLAB_LINK_FOLDER_REQUIRED = "qlab_link_folder_required";
