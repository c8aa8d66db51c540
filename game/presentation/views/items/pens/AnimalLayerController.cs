using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>An animal in its pen: the layers of which it is made, and whether it is awake.</summary>
public sealed class AnimalLayerController : Component
{
    private Animator? animator;

    /// <summary>What lies on the ground, below all animals of the pen.</summary>
    public List<SpriteRenderer> zeroLayer = [];

    /// <summary>The animal itself. One animal covers another as a whole, so all its parts are in one layer.</summary>
    public List<SpriteRenderer> firstLayer = [];

    public List<SpriteRenderer> secondLayer = [];

    public List<SpriteRenderer> thirdlayer = [];

    /// <summary>Shows that it sleeps.</summary>
    public List<SpriteRenderer> fourthlayer = [];

    public void SetSortingLayer(int baseLayer)
    {
        SetOrder(zeroLayer, baseLayer + 2);
        SetOrder(firstLayer, baseLayer + 3);
        SetOrder(secondLayer, baseLayer + 4);
        SetOrder(thirdlayer, baseLayer + 5);
        SetOrder(fourthlayer, baseLayer + 6);
    }

    public void Idle()
    {
        ForgetDream();
        Lead("sleep", "idle");
    }

    /// <param name="isFlipped">The animal stands mirrored, and its marker must read as the others do.</param>
    public void Sleep(bool isFlipped)
    {
        foreach (var marker in fourthlayer)
        {
            marker.Object.SetActive(true);
            marker.Object.LocalScale = new Vector3(isFlipped ? -1 : 1, 1, 1);
        }

        Lead("idle", "sleep");
    }

    /// <summary>Hides what shows that it sleeps, and of what it dreams.</summary>
    public void ForgetDream() => fourthlayer.ForEach(static marker => marker.Object.SetActive(false));

    public Animator GetAnimator() => animator ??= Object.Get<Animator>()!;

    private static void SetOrder(List<SpriteRenderer> layer, int order)
    {
        foreach (var part in layer)
        {
            part.SortingOrder = order;
        }
    }

    private void Lead(string from, string to)
    {
        GetAnimator().ResetTrigger(from);
        GetAnimator().SetTrigger(to);
    }
}
