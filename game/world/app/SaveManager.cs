using Nexo;
using Nexo.Entities;

namespace Vrelworks.Orchado;

/// <summary>Saves the game every 30 seconds, but not while the player is dragging something or harvesting.</summary>
public sealed class SaveManager : Component
{
    public const float SAVE_THRESHOLD = 30;
    private Pool _pool = null!;
    private Group selectedGroup = null!;

    /// <summary>The time since the last save, in seconds.</summary>
    public float timer { get; private set; }

    public void Save()
    {
        if (SessionUtils.sessionData != null)
        {
            SavedGame.Save();
            timer = 0;
        }
    }

    protected override void OnCreated()
    {
        _pool = Pools.sharedInstance.game!;
        selectedGroup = _pool.GetGroup(GameMatcher.Selected);
    }

    protected override void OnUpdate()
    {
        timer += Time.DeltaTime;
        if (timer > SAVE_THRESHOLD && selectedGroup.Count == 0 && !IsHarvesting())
        {
            Save();
        }
    }

    private bool IsHarvesting() => _pool.hasInputStatus && _pool.inputStatus.status == InputStatus.HARVESTER;
}
