namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Common;

[Flags]
public enum URRequestOptionsFlags : uint
{
    None = 0,
    Default = None,

    /// <summary>Answers from memory when the same was asked before.</summary>
    CacheInMemory = 1,
    IncludeHeadersInResponse = 2,

    /// <summary>With <see cref="CacheInMemory"/>: keeps answers that were not accepted, too.</summary>
    ForcedCache = 1024,
}
