import { ref } from 'vue';
import { useUploads } from '@/widget/script/module';

/** Pictures for a form. What has been uploaded once is not sent again. */
export function useProofs() {
  const { newOssUpload } = useUploads();
  const pictures = ref<string[]>([]);
  const sent = new Map<string, string>();
  /** Settles with the names as the server takes them, or with nothing when an upload failed. */
  async function upload() {
    if (!pictures.value.length) return '[]';
    const names = await newOssUpload(Object.fromEntries(pictures.value.map((path, i) => [i, path])), 'card', sent);
    return names && JSON.stringify(pictures.value.map((_, i) => names[i]));
  }
  return { pictures, upload };
}
