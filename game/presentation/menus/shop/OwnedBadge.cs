using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Replaces the description of an item in a pack with a mark if the player already owns the item.</summary>
internal sealed class OwnedBadge(string productId, SceneObject description, SceneObject ownedMark) : Component
{
    public const string Text = "Already yours";

    protected override void OnEnabled() => UpdateVisibility();

    /// <summary>Updates the mark for an owned item in every frame, because a purchase may be approved while the pack is open.</summary>
    protected override void OnUpdate() => UpdateVisibility();

    private void UpdateVisibility()
    {
        var isOwned = StoreManager.OwnsPermanently(productId);
        description.SetActive(!isOwned);
        ownedMark.SetActive(isOwned);
    }
}
