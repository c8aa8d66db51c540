namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's name, e-mail address and country, as entered in a form.</summary>
public class QEventDemographicPlayer : QEvent
{
    private QEventDemographicPlayer()
    {
    }

    public string? FirstName { get; private set; }

    public string? LastName { get; private set; }

    public string? Email { get; private set; }

    public string? State { get; private set; }

    public string? Country { get; private set; }

    /// <summary>The name of the form in which the player entered the data.</summary>
    public string? SurfaceName { get; private set; }

    /// <summary>Whether the player filled in the form inside the game. Otherwise, the data was entered outside the game.</summary>
    public bool IsInternal { get; private set; } = true;

    public override void Validate()
    {
        ValidationHelper.ValidateString(FirstName, nameof(FirstName), canBeEmpty: true);
        ValidationHelper.ValidateString(LastName, nameof(LastName), canBeEmpty: true);
        ValidationHelper.ValidateString(Email, nameof(Email), canBeEmpty: true);
        ValidationHelper.ValidateString(Country, nameof(Country), canBeEmpty: false);
        ValidationHelper.ValidateString(SurfaceName, nameof(SurfaceName), canBeEmpty: false);
    }

    internal override QLogEventBatchRecord BuildBatch(string qAppId, string locale, long clientDeviceTs, int index) =>
        new QLogEventBatchRecordDemographicPlayer(index)
        {
            FirstName = FirstName,
            LastName = LastName,
            State = State,
            Country = Country,
            Email = Email,
            Locale = locale,
            Channel = $"{qAppId}_{SurfaceName}_{(IsInternal ? "internal" : "external")}",
            ClientDeviceTs = clientDeviceTs,
        };

    /// <summary>Builds an event with the player's name, e-mail address and country.</summary>
    public class Builder
    {
        private readonly QEventDemographicPlayer _event = new();

        public Builder SetName(string? firstName, string? lastName)
        {
            _event.FirstName = firstName;
            _event.LastName = lastName;
            return this;
        }

        public Builder SetEmail(string? email)
        {
            _event.Email = email;
            return this;
        }

        public Builder SetCountry(string? country)
        {
            _event.Country = country;
            return this;
        }

        public Builder SetState(string? state)
        {
            _event.State = state;
            return this;
        }

        public Builder SetIsInternal(bool value)
        {
            _event.IsInternal = value;
            return this;
        }

        public Builder SetSurfaceName(string? surfaceName)
        {
            _event.SurfaceName = surfaceName;
            return this;
        }

        /// <summary>Returns the event. Throws a <see cref="ValidationException"/> if a mandatory value is missing.</summary>
        public QEventDemographicPlayer Build()
        {
            _event.Validate();
            return _event;
        }
    }
}
