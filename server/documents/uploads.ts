/*
 * Takes the one file out of a multipart request and holds it whole in memory, refusing a form
 * without a file and a file without bytes.
 */
import type { MultipartFile } from '@fastify/multipart';
import type { FastifyRequest } from 'fastify';
import { badRequest } from '../errors';

export type UploadedFile = { name: string; mimeType: string; bytes: Buffer };

/** The one file of a form. More than `maxBytes` of it are not read. */
export async function uploadedFile(request: FastifyRequest, maxBytes: number): Promise<UploadedFile> {
  const limits = { files: 1, fields: 4, fieldSize: 1_000, fileSize: maxBytes, parts: 5 };
  const file: MultipartFile | undefined = await request.file({ limits, throwFileSizeLimit: true });
  if (!file) throw badRequest('没有收到文件，请重新选择。');
  // A file over `maxBytes` makes this call throw, so a cut-off file is never returned.
  const bytes = await file.toBuffer();
  if (bytes.length === 0) throw badRequest('这个文件是空的，请重新选择。', 'empty_file');
  return { name: file.filename, mimeType: file.mimetype, bytes };
}
