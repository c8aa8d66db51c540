namespace Backend;

/// <summary>The game's own page in the stores of phones, on which players give it stars. Nothing of it is kept.</summary>
internal sealed class RatingService : SimulatorService
{
    private const string Address = "https://apps.vrelworks.example/orchado";
    private const int MostStars = 5;

    public RatingService(BackendState world)
        : base(world)
    {
        On("GET", "orchado", Ask);
        On("GET", "details", Ask);
        On("GET", "orchado/{stars}", static call => Response.Json(Thank(call.Number("stars"))));
    }

    private static Response Ask(ServiceRequest call) => Response.Json(Show("Do you like Orchado?", "How many stars would you give it?"));

    private static WebStorePage Thank(long stars) => stars switch
    {
        < 1 or > MostStars => throw ServiceException.Unknown($"{stars}"),
        < 4 => Show("Thank you for being honest!", "What could we do better? Tell us through \"Write to us\" in the settings.", stars),
        _ => Show("Thank you!", "Your stars make the whole farm happy.", stars),
    };

    private static WebStorePage Show(string headline, string text, long given = 0) => new(
        headline,
        text,
        "ui/guide",
        stars: new { given, addresses = Enumerable.Range(1, MostStars).Select(static stars => $"{Address}/{stars}") });
}
