using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A page of the developers' panel. It lives as long as the game and keeps what was written on it.</summary>
internal abstract class DeveloperPage
{
    /// <summary>Raised when the page wants to be built anew, and whether it is then shown from its top.</summary>
    public event Action<bool>? Changed;

    /// <summary>Stands in the list of pages.</summary>
    public abstract string Name { get; }

    /// <summary>Whether the farm beside the page is worth seeing.</summary>
    public virtual bool IsNarrow => false;

    /// <summary>What stands on the page, from top to bottom. Called each time it is shown.</summary>
    public abstract IEnumerable<SceneObject?> Build();

    protected void Renew(bool fromTop = true) => Changed?.Invoke(fromTop);
}
