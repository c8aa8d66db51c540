using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>Checks whether the player is allowed to buy anything.</summary>
public interface IVIAPService : IService
{
    /// <summary>
    /// Checks whether the player is allowed to buy anything, and calls exactly one of the callbacks, possibly before this method returns.
    /// </summary>
    void Screen(Action<ScreenData> onComplete, Action onFail);

    /// <summary>Checks whether the player is allowed to buy anything. Returns null if there is no result.</summary>
    Task<ScreenData?> ScreenAsync();

    /// <summary>Deletes the stored information on whether the player is allowed to buy.</summary>
    void FlushPersistentData();
}
