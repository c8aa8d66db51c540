namespace Vrelworks.Orchado;

/// <summary>Describes whether a pack is offered now, and for how long.</summary>
public struct OfferStatus
{
    public bool isActive { get; set; }

    /// <summary>The time until the offer ends, or 0 if there is no offer.</summary>
    public TimeSpan timeLeft { get; set; }

    /// <summary>Whether the offer was started by the call that returned this status.</summary>
    public bool isNewActivation { get; set; }

    /// <summary>Whether this is the second and last time that the pack is offered.</summary>
    public bool isLastChance { get; set; }
}
