using Vrelworks.Framework.Services.Analytics.Events.Upload;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Behaves exactly like <see cref="BufferAsync"/>. Exists only because the settings can select this type.</summary>
public sealed class BufferAsyncThreadOptimized(string bufferFile, VAConfig config, ISceneAdapter adapter, IHttpAdapter httpAdapter)
    : LineFileBuffer(bufferFile, config, adapter, httpAdapter);
