namespace Vrelworks.Orchado;

/// <summary>An order in the format of the game's oldest version.</summary>
public class QuestData
{
    public int id;
    public DateTime completionTime;
    public TimeSpan recycleDuration;
    public Dictionary<string, int> requirements = null!;
    public Dictionary<string, string>? customer;
    public int rewardGold;
    public ulong rewardXp;
}
