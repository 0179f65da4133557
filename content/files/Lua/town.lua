-- "Script" in the developers' menu runs this: what it answers is shown.
function describe(name, people)
    local size = people > 100 and "a city" or people > 15 and "a village" or "a few tents"
    return ("%s: %s of %d"):format(name, size, people)
end
