/*
 * Gives typed setters to the keys of events about a person and stores the values in the dictionary
 * of QTrackBaseRecord. Nothing is checked or converted here, so ages, dates and addresses are sent
 * as the caller wrote them. Most texts are left out if empty.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The fields shared by all events about the player's personal details.</summary>
public class QTrackDemographic(string? eventName, string? eventVersion) : QTrackTimedRecord(eventName, eventVersion)
{
    public long? Age { set => Put("age", value); }

    public long? AgeMax { set => Put("ageMax", value); }

    public long? AgeMin { set => Put("ageMin", value); }

    public string? BirthDate { set => PutText("birthDate", value); }

    public string? Channel { set => PutText("channel", value); }

    /// <summary>
    /// Uses Put, so an empty city stays in the event, as do an empty first and last name. Only null
    /// removes them.
    /// </summary>
    public string? City { set => Put("city", value); }

    public string? Country { set => PutText("country", value); }

    public string? Education { set => PutText("education", value); }

    public string? Email { set => PutText("email", value); }

    public string? EmailStatus { set => PutText("emailStatus", value); }

    public string? FirstName { set => Put("firstName", value); }

    public string? Gender { set => PutText("gender", value); }

    public string? IP { set => PutText("ip", value); }

    public string? IpCountry { set => PutText("ipCountry", value); }

    public string? LastName { set => Put("lastName", value); }

    public string? Locale { set => PutText("locale", value); }

    /// <summary>
    /// Writes the key max_age, which is separate from the ageMax of AgeMax. Setting one doesn't
    /// change the other.
    /// </summary>
    public long? MaxAge { set => Put("max_age", value); }

    public long? MinAge { set => Put("min_age", value); }

    public string? Phone { set => PutText("phone", value); }

    public string? PictureUrl { set => PutText("pictureUrl", value); }

    public long? PlayerId { set => Put("playerId", value); }

    public string? State { set => PutText("state", value); }

    public string? Timezone { set => PutText("timezone", value); }

    public string? UserName { set => PutText("userName", value); }

    public string? Zip { set => PutText("zip", value); }
}
