using System.Globalization;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records the player's personal details, and where the player entered them.</summary>
public class QTrackPlayerDemographics() : QTrackRecord<QTrackDemographic>(new("demographic.player_demographics", "1.0.0"))
{
    public const EGender GenderMale = EGender.Male;
    public const EGender GenderFemale = EGender.Female;
    public const EGender GenderOther = EGender.Other;
    public const ESourceLocation SourceLocationInternal = ESourceLocation.Internal;
    public const ESourceLocation SourceLocationExternal = ESourceLocation.External;

    private string? _sourceAppId;
    private string? _surfaceLocation;
    private ESourceLocation _sourceLocation;

    public enum EGender
    {
        Other = 0,
        Male = 1,
        Female = 2,
    }

    /// <summary>Specifies whether the player entered their details in the game or elsewhere.</summary>
    public enum ESourceLocation
    {
        Internal = 0,
        External = 1,
    }

    /// <summary>
    /// The application where the player entered their details. If this or <see cref="SurfaceLocation"/> is missing, neither is recorded.
    /// </summary>
    public string? SourceAppId
    {
        set
        {
            _sourceAppId = value;
            UpdateChannel();
        }
    }

    public string? SurfaceLocation
    {
        set
        {
            _surfaceLocation = value;
            UpdateChannel();
        }
    }

    public ESourceLocation SourceLocation
    {
        set
        {
            _sourceLocation = value;
            UpdateChannel();
        }
    }

    public long? Age { set => Data.Age = value; }

    /// <summary>The date of birth, sent without the time of day. The default value of DateTime is not sent.</summary>
    public DateTime BirthDate
    {
        set => Data.BirthDate = value == default ? null : value.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }

    public string? City { set => Data.City = value; }

    public string? Country { set => Data.Country = value; }

    public string? Email { set => Data.Email = value; }

    public string? FirstName { set => Data.FirstName = value; }

    public EGender Gender { set => Data.Gender = GetEnumText((int)value, "other", "male", "female"); }

    public string? IP { set => Data.IP = value; }

    public string? LastName { set => Data.LastName = value; }

    public string? Phone { set => Data.Phone = value; }

    public long? PlayerId { set => Data.PlayerId = value; }

    public string? State { set => Data.State = value; }

    public string? ZipCode { set => Data.Zip = value; }

    private void UpdateChannel()
    {
        if (string.IsNullOrEmpty(_sourceAppId) || string.IsNullOrEmpty(_surfaceLocation))
        {
            Data.Channel = null;
            return;
        }

        var sourceLocation = GetEnumText((int)_sourceLocation, "internal", "external");
        Data.Channel = $"{_sourceAppId}_{_surfaceLocation}_{sourceLocation}";
    }
}
