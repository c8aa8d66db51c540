using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Its worker rests while there is nothing to do, as those of its brothers do by now.</summary>
public sealed class BufferAsyncThreadOptimized(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter);
