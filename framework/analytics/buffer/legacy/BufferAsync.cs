using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>The first of the buffers that write their file beside the game.</summary>
public sealed class BufferAsync(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter);
