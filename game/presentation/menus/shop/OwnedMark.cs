using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Tells the player that he already has a thing of a pack, in place of what the pack says about it.</summary>
internal sealed class OwnedMark(string productId, SceneObject description, SceneObject mark) : Component
{
    public const string Text = "Yours already";

    protected override void OnEnabled() => Show();

    /// <summary>A purchase may be approved while the pack is open.</summary>
    protected override void OnUpdate() => Show();

    private void Show()
    {
        var isOwned = StoreManager.OwnsPermanently(productId);
        description.SetActive(!isOwned);
        mark.SetActive(isOwned);
    }
}
