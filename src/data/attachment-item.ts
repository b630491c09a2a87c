/** An uploaded file, most often a picture. */
export class AttachmentItem {
  uuid?: string;
  url?: string;
  /** a signed address, for files that only the clinic may read */
  signUrl?: string;
  /** whether to read the file from `signUrl` */
  useImageSignUrl?: boolean;
  fileName?: string;
  /** position among the attachments */
  sort?: number;
  /** pixels */
  imageWidth?: number;
  imageHeight?: number;
  fileSize?: number;
}
