namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

/// <summary>Options for a request.</summary>
[Flags]
public enum URRequestOptionsFlags : uint
{
    None = 0,
    Default = None,

    /// <summary>Returns the cached response if an identical request has been sent before.</summary>
    CacheInMemory = 1,
    IncludeHeadersInResponse = 2,

    /// <summary>Together with <see cref="CacheInMemory"/>: also caches responses that were rejected.</summary>
    ForcedCache = 1024,
}
