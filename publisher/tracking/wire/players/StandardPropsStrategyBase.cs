using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Writes into each request who plays, and on what.</summary>
public abstract class StandardPropsStrategyBase
{
    /// <summary>Writes the properties into an open object; false, and nothing written, when the player is not known.</summary>
    public abstract bool Write(JsonFragment request);

    /// <summary>The flags are of earlier releases and change nothing.</summary>
    public virtual bool Write(JsonFragment request, bool writeOverrideSnid = true, bool writeQid = true) => Write(request);
}
