using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>A buffer whose worker rests while there is nothing to do, as all buffers with a file of lines do by now.</summary>
public sealed class BufferAsyncThreadOptimized(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter);
