using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>A buffer whose worker thread sleeps while there is nothing to do. All buffers with a text file now do so.</summary>
public sealed class BufferAsyncThreadOptimized(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter);
