using System.Numerics;
using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Animates the bakery. While it works, its roof moves, the fire flickers and smoke rises.</summary>
public sealed class BakeryAnimationController : Component, IBuildingAnimationController
{
    /// <summary>The vertical offset of the chimney at level 1. It is lower than the chimneys of the other levels.</summary>
    private const float FirstChimneyOffset = -0.32f;

    public Animator animator = null!;

    public SpriteRenderer ground = null!;

    /// <summary>The bakery without its moving parts.</summary>
    public SpriteRenderer baseImage = null!;

    /// <summary>The fire in the oven.</summary>
    public SpriteRenderer body = null!;

    /// <summary>The glow under the roof.</summary>
    public SpriteRenderer headshadow = null!;

    /// <summary>The upper part of the roof.</summary>
    public SpriteRenderer heada = null!;

    /// <summary>The lower part of the roof.</summary>
    public SpriteRenderer headb = null!;

    public ParticleSystem smoke = null!;

    /// <summary>The smoke from additional chimneys.</summary>
    public List<ParticleSystem> smokes = [];

    public void Idle() => Play("idle", isSmoking: false);

    public void Crafting() => Play("working", isSmoking: true);

    public void Ready() => Play("ready", isSmoking: false);

    public void UpdateVisual(Entity entity)
    {
        var sprites = BuildingVisualFactory.Instance;
        var level = entity.building.data.level;
        baseImage.Sprite = sprites.GetBodySprite("bakery", level);
        heada.Sprite = sprites.GetHeadTopSprite("bakery", level);
        headb.Sprite = sprites.GetHeadBottomSprite("bakery", level);
        smoke.Object.LocalPosition = new Vector3(0, level == 1 ? FirstChimneyOffset : 0, 0);
    }

    public void SetSortinglayer(int sortingOrder)
    {
        ground.SortingOrder = sortingOrder;
        baseImage.SortingOrder = sortingOrder + 1;
        body.SortingOrder = sortingOrder + 1;
        headshadow.SortingOrder = sortingOrder + 2;
        headb.SortingOrder = sortingOrder + 3;
        heada.SortingOrder = sortingOrder + 4;
        smoke.SortingOrder = sortingOrder + 5;
        foreach (var chimneySmoke in smokes)
        {
            chimneySmoke.SortingOrder = sortingOrder + 5;
        }
    }

    private void Play(string state, bool isSmoking)
    {
        animator.Play(state);
        foreach (var chimneySmoke in smokes.Append(smoke))
        {
            if (isSmoking)
            {
                chimneySmoke.Play();
            }
            else
            {
                chimneySmoke.Stop();
            }
        }
    }
}
