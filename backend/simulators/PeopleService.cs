namespace Backend;

/// <summary>The practice networks: one for each kind of login that the identity service knows, such as "FB". No real account is needed.</summary>
internal sealed class PeopleService : SimulatorService
{
    public PeopleService(BackendState world)
        : base(world)
    {
        var people = new People(world);
        On("GET", "", static _ => Response.Json(People.All.Select(static person => new { id = person.Id, name = person.Name })));
        On("POST", "{network}/{person}/tokens", call =>
        {
            var (person, nonce) = (People.Get(call["person"]), call.Query("nonce"));
            var (token, expires) = people.SignIn(
                call["network"], person, call.Query("permissions")?.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [], nonce);
            var profile = new { name = person.Name, firstName = person.FirstName, lastName = person.LastName, email = person.Email };
            return Response.Json(new { token, expires, nonce, profile });
        });
    }
}
