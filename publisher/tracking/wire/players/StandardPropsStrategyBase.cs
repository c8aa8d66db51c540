using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Adds the player's identity and the client ID to requests.</summary>
public abstract class StandardPropsStrategyBase
{
    /// <summary>
    /// Writes the player's identity and the client ID to an unfinished JSON object. If the player is unknown, writes nothing and returns
    /// false.
    /// </summary>
    public abstract bool Write(JsonFragment request);

    /// <summary>
    /// Writes the same properties as <see cref="Write(JsonFragment)"/>. Both flags are ignored and exist only for compatibility with
    /// earlier releases.
    /// </summary>
    public virtual bool Write(JsonFragment request, bool writeOverrideSnid = true, bool writeQid = true) => Write(request);
}
