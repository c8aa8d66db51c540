using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Does the same as <see cref="BufferAsync"/>. Both types exist because the settings can select either of them.</summary>
public sealed class BufferAsyncThreadOptimized(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter);
