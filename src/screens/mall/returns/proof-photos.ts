import { ref } from 'vue';
import { useUploader } from '@/widget/script/uploads';

/** Pictures of a form. */
export function useProofPhotos() {
  const { newOssUpload } = useUploader();
  const photos = ref<string[]>([]);
  /** Resolves with the file names as JSON, or `undefined` if an upload failed. */
  async function upload() {
    if (!photos.value.length) return '[]';
    const names = await newOssUpload(Object.fromEntries(photos.value.map((path, i) => [i, path])), 'card');
    return names && JSON.stringify(photos.value.map((_, i) => names[i]));
  }
  return { photos, upload };
}
