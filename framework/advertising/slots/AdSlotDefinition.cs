namespace Vrelworks.Framework.Services.Advertising;

/// <summary>A place that advertisements are sold for, by its name.</summary>
/// <param name="Group">Slots can be picked within a group; none for the default one.</param>
/// <param name="Weight">How often it is picked beside others.</param>
public readonly record struct AdSlotDefinition(string AdSlot, string? Group, float Weight)
{
    public static implicit operator AdSlotDefinition(string adSlot) => new(adSlot, null, 1);

    public static implicit operator AdSlotDefinition((string AdSlot, string Group) slot) => new(slot.AdSlot, slot.Group, 1);

    public static implicit operator AdSlotDefinition((string AdSlot, float Weight) slot) => new(slot.AdSlot, null, slot.Weight);
}
