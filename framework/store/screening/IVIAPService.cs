using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Asks whether the player may buy at all.</summary>
public interface IVIAPService : IService
{
    /// <summary>Calls exactly one of both, perhaps before this returns.</summary>
    void Screen(Action<ScreenData> onComplete, Action onFail);

    /// <summary>Asks whether the player may buy at all; null when there is no verdict.</summary>
    Task<ScreenData?> ScreenAsync();

    /// <summary>Forgets the last verdict.</summary>
    void FlushPersistentData();
}
