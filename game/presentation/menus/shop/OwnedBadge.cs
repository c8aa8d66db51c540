using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Replaces the description of an item in a pack with a mark if the player already owns the item.</summary>
internal sealed class OwnedBadge(string productId, SceneObject description, SceneObject ownedMark) : Component
{
    public const string Text = "Already yours";

    protected override void OnEnabled() => UpdateVisibility();

    /// <summary>Shows or hides the mark in every frame, because a pending purchase may be approved while the pack's menu is open.</summary>
    protected override void OnUpdate() => UpdateVisibility();

    private void UpdateVisibility()
    {
        var isOwned = StoreManager.OwnsPermanently(productId);
        description.SetActive(!isOwned);
        ownedMark.SetActive(isOwned);
    }
}
