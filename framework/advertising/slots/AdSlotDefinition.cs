namespace Vrelworks.Framework.Services.Advertising;

/// <summary>An ad slot, identified by its name.</summary>
/// <param name="Group">The group from which the slot can be picked, or null for the default group.</param>
/// <param name="Weight">How often the slot is picked relative to others, if slots are picked by weight.</param>
public readonly record struct AdSlotDefinition(string AdSlot, string? Group, float Weight)
{
    public static implicit operator AdSlotDefinition(string adSlot) => new(adSlot, Group: null, Weight: 1);

    public static implicit operator AdSlotDefinition((string AdSlot, string Group) slot) => new(slot.AdSlot, slot.Group, Weight: 1);

    public static implicit operator AdSlotDefinition((string AdSlot, float Weight) slot) => new(slot.AdSlot, Group: null, slot.Weight);
}
