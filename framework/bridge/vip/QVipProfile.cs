namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The time of day at which the player wants to be called.</summary>
public enum QVipAvailability
{
    Morning = 0,
    Afternoon = 1,
    Evening = 2,
    Anytime = 3,
}

/// <summary>The contact details of a player who wants to join the VIP programme.</summary>
public class QVipProfile
{
    private QVipProfile()
    {
    }

    public string? FirstName { get; private set; }

    public string? LastName { get; private set; }

    public string? State { get; private set; }

    public string? Country { get; private set; }

    public string? Email { get; private set; }

    public string? PhoneNumber { get; private set; }

    public QVipAvailability Availability { get; private set; }

    /// <summary>The name of the form in which the player entered the details.</summary>
    public string? SurfaceName { get; private set; }

    /// <summary>Returns whether the profile has a country, a form name and an e-mail address or phone number.</summary>
    public bool Validate()
    {
        var hasContact = !string.IsNullOrEmpty(Email) || !string.IsNullOrEmpty(PhoneNumber);
        return hasContact && !string.IsNullOrEmpty(Country) && !string.IsNullOrEmpty(SurfaceName);
    }

    /// <summary>Builds the profile of a player who wants to join the VIP programme.</summary>
    public class Builder
    {
        private readonly QVipProfile _profile = new();

        public Builder SetName(string? firstName, string? lastName)
        {
            _profile.FirstName = firstName;
            _profile.LastName = lastName;
            return this;
        }

        public Builder SetState(string? value)
        {
            _profile.State = value;
            return this;
        }

        public Builder SetCountry(string? value)
        {
            _profile.Country = value;
            return this;
        }

        public Builder SetEmail(string? value)
        {
            _profile.Email = value;
            return this;
        }

        public Builder SetPhoneNumber(string? value)
        {
            _profile.PhoneNumber = value;
            return this;
        }

        public Builder SetAvailability(QVipAvailability value)
        {
            _profile.Availability = value;
            return this;
        }

        public Builder SetSurfaceName(string? surfaceName)
        {
            _profile.SurfaceName = surfaceName;
            return this;
        }

        /// <summary>
        /// Returns the profile of the player who wants to join the VIP programme. Throws an <see cref="ArgumentException"/> if it is
        /// incomplete.
        /// </summary>
        public QVipProfile Build()
        {
            if (!_profile.Validate())
            {
                throw new ArgumentException(
                    "Please provide all mandatory data: FirstName, LastName, Country, Email, PhoneNumber, Availability, SurfaceName.");
            }

            return _profile;
        }
    }
}
