// Stands in for the part of the service's client that keeps files. Ours go through functions of the service, so the
// page needn't load it.

function missing() {
  return {
    from: () => {
      throw new Error('Files go through the media service')
    },
  }
}

export { missing as StorageApiError, missing as StorageClient }
