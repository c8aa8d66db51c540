namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

[Flags]
public enum URRequestOptionsFlags : uint
{
    None = 0,
    Default = None,

    /// <summary>Returns the cached response if an identical request has been sent before.</summary>
    CacheInMemory = 1,
    IncludeHeadersInResponse = 2,

    /// <summary>Also caches responses that the client rejects as invalid. Requires <see cref="CacheInMemory"/>.</summary>
    ForcedCache = 1024,
}
