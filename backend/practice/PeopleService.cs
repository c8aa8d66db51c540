namespace Backend;

/// <summary>The practice networks: one for each kind of login that the identity service knows, such as "FB". No real account is needed.</summary>
internal sealed class PeopleService : PracticeService
{
    public PeopleService(World world)
        : base(world)
    {
        var people = new People(world);
        On("GET", "", static _ => Answer.Json(People.All.Select(static person => new { id = person.Id, name = person.Name })));
        On("POST", "{network}/{person}/tokens", call =>
        {
            var (token, expires) = people.SignIn(call["network"], call["person"]);
            return Answer.Json(new { token, expires });
        });
    }
}
